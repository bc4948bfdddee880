export { Brand } from './Brand';
export { creationSteps } from './help/creationSteps';
export { offerReport } from './offerReport';
export { codeFromPicture } from './scan/codeFromPicture';
export { codeTarget, typesFor } from './scan/codeTarget';
export { checkKorimoUpdate, type Release, type Update } from './update/release';
export { useInstall } from './update/useInstall';
