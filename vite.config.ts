import tailwindcss from '@tailwindcss/vite'
import react from '@vitejs/plugin-react'
import { defineConfig } from 'vite'

// The UI's pages. The desktop shell serves the built folder at the program's own origin.
export default defineConfig({
  root: 'ui',
  base: '/',
  plugins: [react(), tailwindcss()],
  build: { outDir: '../build/ui', emptyOutDir: true, target: 'chrome120', chunkSizeWarningLimit: 4000 },
})
