import tailwindcss from '@tailwindcss/vite'
import react from '@vitejs/plugin-react'
import { defineConfig, type Plugin } from 'vite'

// Whatever stands before the style sheet in the page is painted without waiting for it. Scripts do wait.
const styleSheetLast: Plugin = {
  name: 'style-sheet-last',
  enforce: 'post',
  transformIndexHtml: {
    order: 'post',
    handler: (html) => {
      const [link] = /<link rel="stylesheet".*?>/.exec(html) ?? ['']
      return html.replace(link, '').replace('</body>', `${link}</body>`)
    },
  },
}

// The desktop's small windows use the same fonts, and find them by their names.
const assetFileNames = ({ names }: { names: string[] }) =>
  names[0]?.endsWith('.woff2') ? 'fonts/[name][extname]' : 'assets/[name]-[hash][extname]'

// The UI's pages. The desktop shell serves the built folder at the program's own origin.
export default defineConfig({
  root: 'ui',
  base: '/',
  plugins: [react(), tailwindcss(), styleSheetLast],
  build: {
    outDir: '../build/ui',
    emptyOutDir: true,
    target: 'chrome120',
    chunkSizeWarningLimit: 4000,
    // One style sheet for all pages: that of a page which loads later would come before it and change the order of layers.
    cssCodeSplit: false,
    rollupOptions: { output: { assetFileNames } },
  },
})
