import { paragraphsOf } from './paragraphs';

test('an agreement that was written for the web reads as plain paragraphs', () => {
  const page =
    '<style>p { color: red }</style><h2 class="a">1.&nbsp;Use</h2><p>Fees &lt; 5<br/>Write &amp;lt; as it is</p><p> </p>';
  expect(paragraphsOf(page)).toEqual([
    { text: '1. Use', isHeading: true },
    { text: 'Fees < 5', isHeading: false },
    { text: 'Write &lt; as it is', isHeading: false },
  ]);
  expect(paragraphsOf('Without tags')).toEqual([{ text: 'Without tags', isHeading: false }]);
});
