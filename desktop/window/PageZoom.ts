import type { PageSession } from '../browser/PageSession'

export class PageZoom {
  factor = 1

  constructor(private readonly session: PageSession) {}

  factorSet(factor: number) {
    this.factor = factor
    void this.session
  }
}
