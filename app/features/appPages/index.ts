export { Brand } from './Brand';
export { creationPictures } from './help/creationPictures';
export { offerReport } from './offerReport';
export { codeFromPicture } from './scan/codeFromPicture';
export { codeTarget, typesFor } from './scan/codeTarget';
export { checkKorimoUpdate, type Release, type Update } from './update/release';
export { useInstall } from './update/useInstall';
