export const animationFrameAwait = () => new Promise((resolve) => requestAnimationFrame(resolve))
