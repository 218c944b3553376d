/*
 * Draws a large button with an icon, a title, a description and an arrow.
 */
import { ChevronRight, type LucideIcon } from 'lucide-react'

interface ChoiceCardProps {
  icon: LucideIcon
  title: string
  description: string
  onClick: () => void
}

/**
 * `icon` is renamed to `Icon` because JSX takes a lowercase tag for an HTML element, not a
 * component.
 */
export const ChoiceCard = ({ icon: Icon, title, description, onClick }: ChoiceCardProps) => (
  <button type="button" data-main-action className="welcome-choice" onClick={onClick}>
    <span className="kit-choice-icon">
      <Icon size={22} aria-hidden />
    </span>
    <span className="min-w-0 flex-1">
      <span className="block font-semibold text-base text-bright">{title}</span>
      <span className="mt-0.5 block">{description}</span>
    </span>
    <ChevronRight size={20} aria-hidden className="welcome-choice-arrow" />
  </button>
)
