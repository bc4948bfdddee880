import { onTwoLines, shorten } from './deviceNames';

test.each([
  { name: 'Core 1', one: 'Core 1', two: ['Core 1'] },
  { name: 'Harbour View AP east', one: 'Harbo… east', two: ['Harbour View', 'AP east'] },
  { name: 'QKKIV0000001823', one: 'QKKIV…01823', two: ['QKKIV0000001', '823'] },
  { name: '二号楼三层会议室东侧', one: '二号…室东侧', two: ['二号楼三层会', '议室东侧'] },
])('the end of "$name" is there to tell it from its neighbours', ({ name, one, two }) => {
  expect([shorten(name, 11), onTwoLines(name, 12)]).toEqual([one, two]);
});
