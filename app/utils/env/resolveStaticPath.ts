/** The address of a picture, video or data file of the application. */
export const resolveStaticPath = (path: string): string => `/static/${path.replace(/^\/+/, '')}`;
