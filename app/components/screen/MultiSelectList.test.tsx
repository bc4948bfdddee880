/*
 * Drives a list whose marks are kept by the component around it. Of the marks at the start,
 * "elsewhere" is not among the items, and "gone" is one that may not be marked.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';
import { useState } from 'react';
import { MultiSelectList } from './MultiSelectList';
import { Row } from './Row';

const items = ['lobby', 'bar', 'roof', 'gone'];
const onRefuse = jest.fn();
let markedIds: (string | number)[] = ['elsewhere', 'gone'];

function List() {
  const [ids, setIds] = useState(markedIds);
  // Copied out on each render, so that the test can read the latest marks.
  markedIds = ids;
  return (
    <MultiSelectList
      items={items}
      idOf={(item) => item}
      marked={ids}
      onChange={setIds}
      mayMark={(item) => item !== 'roof' && item !== 'gone'}
      onRefuse={onRefuse}
    >
      {(item, checkbox) => <Row title={item} {...checkbox} />}
    </MultiSelectList>
  );
}

test('"All" marks every row that may be marked, and keeps the marks of other lists', () => {
  render(<List />);
  const press = (name: string) => fireEvent.press(screen.getByText(name));
  press('roof');
  expect(onRefuse).toHaveBeenCalledWith('roof');
  press('bar');
  expect(markedIds).toEqual(['elsewhere', 'gone', 'bar']);
  press('All');
  // "lobby" is added, "roof" is refused by `mayMark`, and "gone" keeps its earlier mark.
  expect(markedIds).toEqual(['elsewhere', 'lobby', 'bar', 'gone']);
  press('gone');
  expect(markedIds).toEqual(['elsewhere', 'lobby', 'bar']);
  // Every row that may be marked is marked by now, so "All" clears them.
  press('All');
  expect(markedIds).toEqual(['elsewhere']);
});
