import { LoadingOverlay } from './LoadingOverlay'

/** Where the program starts, until it knows who plays. */
export const AuthPage = () => <LoadingOverlay />
