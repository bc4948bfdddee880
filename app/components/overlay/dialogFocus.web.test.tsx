/** @jest-environment jsdom */
import { act, type ReactNode, useRef } from 'react';
import { useDialogFocus } from './dialogFocus.web';
import { LayerContext } from './layer';

type Dom = { createRoot: (element: Element | null) => { render: (content: ReactNode) => void } };
const { createRoot } = jest.requireActual<Dom>('react-dom/client');

function Box({ name }: { name: string }) {
  const box = useRef<HTMLDivElement>(null);
  useDialogFocus(box as never);
  return (
    <div ref={box} tabIndex={-1}>
      <button type="button">{name}</button>
    </div>
  );
}

/** Boxes by name, and whether each is closing. */
type Boxes = Record<string, 'open' | 'leaving'>;

const begin = () => {
  document.body.innerHTML = '<button>opener</button><main></main>';
  const root = createRoot(document.querySelector('main'));
  return (boxes: Boxes) =>
    act(() =>
      root.render(
        Object.entries(boxes).map(([name, state]) => (
          <LayerContext.Provider key={name} value={{ leaving: state === 'leaving', cover: () => () => {} }}>
            <Box name={name} />
          </LayerContext.Provider>
        )),
      ),
    );
};

const button = (name: string) => [...document.querySelectorAll('button')].find((b) => b.textContent === name);

test('the focus returns to the opener, also from a question that a menu has opened', () => {
  const show = begin();
  button('opener')?.focus();
  show({ menu: 'open' });
  button('menu')?.focus();
  show({ menu: 'leaving', question: 'open' });
  expect(document.activeElement?.textContent).toBe('question');
  show({ question: 'leaving' });
  expect(document.activeElement).toBe(button('opener'));
});

test('a second key press does not reach a closing dialog, even if nothing had the focus before', () => {
  const show = begin();
  show({ question: 'open' });
  button('question')?.focus();
  show({ question: 'leaving' });
  expect(document.activeElement).toBe(document.body);
});

test('Tab stays in a dialog whose last button is disabled', () => {
  jest.spyOn(HTMLElement.prototype, 'offsetParent', 'get').mockImplementation(() => document.body);
  begin()({ question: 'open' });
  const last = Object.assign(document.createElement('button'), { disabled: true });
  button('question')?.after(last);
  button('question')?.focus();
  const tab = new KeyboardEvent('keydown', { key: 'Tab', bubbles: true, cancelable: true });
  button('question')?.dispatchEvent(tab);
  expect([tab.defaultPrevented, document.activeElement]).toEqual([true, button('question')]);
});
