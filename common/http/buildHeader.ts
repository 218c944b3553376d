/** Names the build of the local service that a starting program has, so that a service of an older one can give way. */
export const BUILD_HEADER = 'vantor-service-build'
