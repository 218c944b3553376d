/*
 * Wraps `RaProgress` as a column component that takes no props.
 */
import { RaProgress } from './RaProgress'

export const RaProgressColumn = () => <RaProgress />
