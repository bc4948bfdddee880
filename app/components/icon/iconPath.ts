export { Path as IconPath } from 'react-native-svg';
