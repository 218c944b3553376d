import './trackers.css'

interface BezelFallbackPanelProps {
  bezelImageUrl: string | null
  logoThumbUrl: string | null
}

/** In the place of a tracker's view, as long as the game's memory tells nothing. */
export const BezelFallbackPanel = ({ bezelImageUrl, logoThumbUrl }: BezelFallbackPanelProps) => (
  <div className="bezel-fallback" data-art={bezelImageUrl ? true : undefined}>
    {bezelImageUrl && <img src={bezelImageUrl} alt="" className="bezel-fallback-art" draggable={false} />}
    {logoThumbUrl && <img src={logoThumbUrl} alt="" className="bezel-fallback-logo" draggable={false} />}
    {!bezelImageUrl && 'Coming soon'}
  </div>
)
