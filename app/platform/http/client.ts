// A default import would run this large module at once. Exported by name, it waits until it is first used.
export { default as client } from 'axios';
