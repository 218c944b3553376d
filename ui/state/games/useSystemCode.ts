import { useSearchParams } from 'react-router'
import type { SystemCodeType } from '../../../common/enumerations'

/** The system that the address names; empty when it names none. */
export function useSystemCode(): SystemCodeType | '' {
  const [query] = useSearchParams()
  return (query.get('code') ?? '') as SystemCodeType | ''
}
