/** Light that slides over a focused card whose picture is not a `CoverCard`, which has it already. */
export const CardShine = ({ isActive }: { isActive: boolean }) => (
  <span className="bp-shine" data-active={isActive || undefined} aria-hidden />
)
