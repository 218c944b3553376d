/*
 * Lets the player override a game's title and sort title, and shows the research description below
 * them. The two inputs are registered in the surrounding form, which holds their values; the tab
 * itself saves nothing. The description comes from `research`, which also carries the loading
 * flags and the action that generates a text.
 */
import { useFormContext } from 'react-hook-form'
import type { Game, UserGame } from '../../../common/records'
import { gameDisplayTitle } from '../../game/gameTitles'
import { CodeTextArea, InputTextConfig, PlainButton } from '../../kit/ComponentKit'
import { Spinner } from '../../kit/Spinner'
import type { GameSettings } from './gameSettings'
import type { Research } from './useResearch'

const TITLE_MAX = 300

interface TitlesTabProps {
  game: Game
  userGame: UserGame | null
  research: Research
  isSaving: boolean
  hasFiles: boolean
}

/** How the game is called, and what is known of it. */
export function TitlesTab({ game, userGame, research, isSaving, hasFiles }: TitlesTabProps) {
  const { register } = useFormContext<GameSettings>()
  // Serves as a placeholder only: an empty field shows which title applies, without writing it
  // into the form.
  const title = gameDisplayTitle(game, userGame)
  // Shared by both inputs and spread after `register`, so these values win over equally named ones
  // from there. Without files the fields are locked, and the note below them says why.
  const field = { maxLength: TITLE_MAX, disabled: isSaving || !hasFiles, autoComplete: 'off' }
  return (
    <>
      <div className="grid grid-cols-2 gap-4">
        <InputTextConfig {...register('title')} {...field} label="Title" placeholder={title} />
        <InputTextConfig
          {...register('titleSort')}
          {...field}
          label="Title sort"
          placeholder={game.titleSort || game.title || title}
        />
      </div>
      {!hasFiles && <p>Title overrides are available after this game is added to your library.</p>}
      <ResearchDescription research={research} wasAttempted={game.hasResearch === true} />
    </>
  )
}

function ResearchDescription({ research, wasAttempted }: { research: Research; wasAttempted: boolean }) {
  // While loading, a missing text means nothing yet, so the Generate button waits until loading is
  // over.
  const { description, isLoading, isGenerating } = research
  // A description made of blanks counts as none. Then either the Generate button or, after an
  // earlier attempt, the note is shown, so a game that was tried once is not offered another run
  // here.
  const hasText = Boolean(description?.trim())
  return (
    <section>
      <div className="mb-2 flex min-h-8 items-center justify-between gap-3">
        <h3 className="kit-field-label">Research description</h3>
        {!isLoading && !hasText && !wasAttempted && (
          <PlainButton size="small" disabled={isGenerating} onClick={research.generate}>
            {isGenerating && <Spinner size={14} />}
            Generate
          </PlainButton>
        )}
      </div>
      <CodeTextArea
        readOnly
        rows={9}
        spellCheck={false}
        classNameExtra="font-sans text-sm"
        value={description ?? ''}
        placeholder={isLoading ? 'Loading research description...' : 'No research description available.'}
      />
      {!hasText && wasAttempted && <p className="mt-2">Description generation was already attempted for this game.</p>}
    </section>
  )
}
