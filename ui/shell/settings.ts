// What a build decides for the UI. The core has settings of its own.

/** Answers the plain text "OK" while the online service is reachable. */
export const SERVICE_HEALTH_URL: string =
  import.meta.env.VITE_SERVICE_HEALTH_URL || 'http://localhost:3200/vantor/health'
