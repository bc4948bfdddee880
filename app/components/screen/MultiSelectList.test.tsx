import { fireEvent, render, screen } from '@testing-library/react-native';
import { useState } from 'react';
import { MultiSelectList } from './MultiSelectList';
import { Row } from './Row';

const items = ['lobby', 'bar', 'roof', 'gone'];
const refused = jest.fn();
let marked: (string | number)[] = ['elsewhere', 'gone'];

function List() {
  const [ids, setIds] = useState(marked);
  marked = ids;
  return (
    <MultiSelectList
      items={items}
      idOf={(item) => item}
      marked={ids}
      onChange={setIds}
      mayMark={(item) => item !== 'roof' && item !== 'gone'}
      onRefuse={refused}
    >
      {(item, mark) => <Row title={item} {...mark} />}
    </MultiSelectList>
  );
}

test('"All" marks every row that may be marked, and keeps the marks of other lists', () => {
  render(<List />);
  const press = (name: string) => fireEvent.press(screen.getByText(name));
  press('roof');
  expect(refused).toHaveBeenCalledWith('roof');
  press('bar');
  expect(marked).toEqual(['elsewhere', 'gone', 'bar']);
  press('All');
  expect(marked).toEqual(['elsewhere', 'lobby', 'bar', 'gone']);
  press('gone');
  expect(marked).toEqual(['elsewhere', 'lobby', 'bar']);
  press('All');
  expect(marked).toEqual(['elsewhere']);
});
