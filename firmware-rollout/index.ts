export { fetchFirmware } from './fetchFirmware.ts';
export { getBinary } from './getBinary.ts';
export { type FirmwareReleaseInfo, getInfo } from './getInfo.ts';
export { getScore } from './getScore.ts';
export { isImageFor } from './isImageFor.ts';
export { modifyFirmware } from './modifyFirmware.ts';
export { type Features, parseFeatures } from './parseFeatures.ts';
export {
  type FirmwareRelease,
  filterSafeListByBootloader,
  filterSafeListByFirmware,
  parseReleases,
} from './releases.ts';
export * as versions from './versions.ts';
