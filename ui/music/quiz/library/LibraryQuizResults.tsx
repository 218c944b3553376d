import type { ReactNode } from 'react'
import { countText } from '../../../../common/countText'
import type { QuizResult } from '../../../../common/records'
import { ActionButton } from '../../../kit/ComponentKit'
import { usePlaylist } from '../../player/PlaylistProvider'
import type { QuizQuestionState } from '../session/MusicQuizStore'
import { quizReplayTrack } from '../session/quizReplayTrack'
import { quizFiguresOf, quizScoreFormat, quizSecondsFormat } from '../session/quizResults'
import { ProgressRing } from './ProgressRing'
import { QuizAnswerRow } from './QuizAnswerRow'
import { quizSessionRankOf } from './quizSessionRanks'
import './results.css'

interface LibraryQuizResultsProps {
  result: QuizResult
  questions: QuizQuestionState[]
  onPlayAgain: () => void
}

export function LibraryQuizResults({ result, questions, onPlayAgain }: LibraryQuizResultsProps) {
  const trackPlay = usePlaylist((player) => player.playlistTrackAddAndPlay)
  const { answers, unlocksAwarded } = result
  const { count } = quizFiguresOf(result)
  const missed = answers.filter(({ correct }) => !correct)
  return (
    <div className="flex flex-col gap-5 pb-6">
      <ResultsBand result={result} />
      <div className="quiz-results-columns">
        <section className="kit-card quiz-breakdown">
          <header className="quiz-panel-header">
            <h2>Question breakdown · {countText(count, 'track')}</h2>
            <span>tap a row to relisten</span>
          </header>
          <div className="quiz-answers">
            {answers.map((answer, index) => {
              const track = quizReplayTrack(answer, questions, result)
              return (
                <QuizAnswerRow
                  key={answer.questionId}
                  answer={answer}
                  index={index}
                  systemCode={answer.systemCode ?? result.systemCode}
                  onReplay={track && (() => void trackPlay(track))}
                />
              )
            })}
          </div>
        </section>
        <div className="flex flex-col gap-5">
          <section className="kit-card quiz-panel">
            <header className="quiz-panel-header">
              <h2>Unlocks this session</h2>
              <span>{unlocksAwarded} new</span>
            </header>
            <p>
              {unlocksAwarded > 0
                ? `${countText(unlocksAwarded, 'new achievement')} added to your profile.`
                : 'No new achievements this session.'}
            </p>
          </section>
          <section className="kit-card quiz-panel">
            <header className="quiz-panel-header">
              <h2>Tracks to drill</h2>
              <span>based on misses</span>
            </header>
            <div className="flex flex-wrap gap-2">
              {missed.map(({ questionId, expectedTitle }) => (
                <span key={questionId} className="quiz-chip">
                  {expectedTitle}
                </span>
              ))}
              {missed.length === 0 && <span className="quiz-chip">No misses</span>}
            </div>
          </section>
          <ActionButton onClick={onPlayAgain}>Play again</ActionButton>
        </div>
      </div>
    </div>
  )
}

function ResultsBand({ result }: { result: QuizResult }) {
  const { correctCount, totalScore, totalElapsedMs, answers } = result
  const figures = quizFiguresOf(result)
  const { count, accuracy, bestStreak, fastestCorrectMs } = figures
  const { rank, progressText } = quizSessionRankOf(accuracy)
  return (
    <section className="kit-card quiz-band" aria-label="Results">
      <div className="flex flex-wrap items-center gap-6">
        <span className="quiz-letter" aria-hidden>
          {rank.letter}
        </span>
        <div className="min-w-0 flex-1">
          <p className="font-bold text-accent text-micro tracking-[0.12em]">
            {rank.tier} · {rank.letter}
          </p>
          <h1 className="font-bold text-bright text-title">{rank.name}</h1>
          <p>{messageOf(correctCount, count)}</p>
        </div>
        <div className="text-right">
          <p className="text-steel text-xs">Final Score</p>
          <p className="quiz-score">{quizScoreFormat(totalScore)}</p>
          <p className="text-steel text-xs">out of 100 · quiz score</p>
        </div>
        <ProgressRing size={160} radius={64} strokeWidth={10} share={accuracy / 100}>
          <b className="text-bright text-title">{accuracy}%</b>
          <span>
            {correctCount} / {count}
          </span>
          <span className="text-steel text-xs">Accuracy</span>
        </ProgressRing>
      </div>
      <div className="quiz-figures">
        <Figure label="Best streak" note={bestStreak ? `Q${bestStreak.first} → Q${bestStreak.last}` : '—'}>
          {bestStreak?.length ?? 0}
        </Figure>
        <Figure label="Fastest correct" note="lower is better">
          {fastestCorrectMs === null ? '—' : quizSecondsFormat(fastestCorrectMs)}
        </Figure>
        <Figure label="Avg time" note={`${quizSecondsFormat(totalElapsedMs)} total`}>
          {quizSecondsFormat(figures.averageMs)}
        </Figure>
        <Figure label="Correct answers" note={`${count} total questions`}>
          {correctCount}
        </Figure>
        <Figure label="Avg match" note="all guesses">
          {figures.averageMatch}%
        </Figure>
        <Figure label="Answered" note={`${count} available`}>
          {answers.filter(({ guess }) => guess.trim()).length}
        </Figure>
      </div>
      <div>
        <p className="mb-1.5 flex justify-between text-xs">
          <span>Quiz rank progress</span>
          <span>{progressText}</span>
        </p>
        <div className="quiz-bar">
          <span style={{ width: `${Math.min(100, Math.max(8, accuracy))}%` }} />
        </div>
      </div>
    </section>
  )
}

function messageOf(correctCount: number, count: number): string {
  if (correctCount >= Math.ceil(0.8 * count)) return 'High consistency and confident guesses.'
  if (correctCount >= Math.ceil(0.5 * count)) return 'Solid run — tighten up late-round guesses.'
  return 'Keep drilling misses and slower tracks.'
}

const Figure = ({ label, note, children }: { label: string; note: string; children: ReactNode }) => (
  <div className="quiz-figure">
    <p>{label}</p>
    <b>{children}</b>
    <small>{note}</small>
  </div>
)
