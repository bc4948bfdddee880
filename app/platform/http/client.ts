// What is imported as a default runs at once. By its name the client, which is large, waits for its first use.
export { default as client } from 'axios';
