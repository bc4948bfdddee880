export { checkKorimoUpdate, type Release, type Update } from './update/release';
export { useInstall } from './update/useInstall';
