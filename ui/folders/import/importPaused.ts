import { create } from 'zustand'
import { accountStoreRegister } from '../../state/account/accountStores'

/** Whether folders of an import wait to be tried again, as the online service or a download has failed. */
export const useImportPaused = create<{ isPaused: boolean }>()(() => ({ isPaused: false }))

accountStoreRegister(() => useImportPaused.setState({ isPaused: false }))
