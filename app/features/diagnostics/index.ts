export { readCheckHistory, removeCheckHistory, saveCheckHistory } from './checkHistory';
