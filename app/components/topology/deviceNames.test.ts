/*
 * Pins how `shorten` fills a room of 11; ten Chinese signs already exceed it.
 */
import { shorten } from './deviceNames';

test.each([
  ['Core 1', 'Core 1'],
  ['Harbour View AP east', 'Harbo… east'],
  ['QKKIV0000001823', 'QKKIV…01823'],
  ['二号楼三层会议室东侧', '二号…室东侧'],
])('the end of "%s" is there to tell it from its neighbours', (name, short) => {
  expect(shorten(name, 11)).toBe(short);
});
