export { atRouter } from './common/access';
export { removeDevice, renameDevice, restartDevice, type Target } from './common/deviceActions';
export { type DevicePage, navigationToDevDetail, navigationToGetRoute } from './common/devicePage';
export { loginRouter } from './common/loginRouter';
export { type Radios, readRadios } from './common/readRadios';
