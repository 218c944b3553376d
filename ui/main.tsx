import { StrictMode, useEffect, useState } from 'react'
import { createRoot } from 'react-dom/client'

function ConnectionPage() {
  const [lines, setLines] = useState<string[]>([])
  useEffect(() => {
    Promise.all([window.ipc.invoke('apiApp', 'appVersionGet'), window.ipc.invoke('apiBase', 'computerNameGet')]).then(
      ([version, computerName]) => setLines([`Vantor ${version}`, `Connected on ${computerName}`]),
      (error: Error) => setLines([error.message]),
    )
  }, [])
  return (
    <main style={{ padding: 48, color: '#e6edf3', fontFamily: 'sans-serif' }}>
      {lines.map((line) => (
        <p key={line}>{line}</p>
      ))}
    </main>
  )
}

createRoot(document.getElementById('root')!).render(
  <StrictMode>
    <ConnectionPage />
  </StrictMode>,
)
