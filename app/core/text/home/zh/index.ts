export { default as homeStart } from './homeStart.json';
export { default as sync } from './sync.json';
