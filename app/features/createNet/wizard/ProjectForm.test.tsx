import { fireEvent, render, screen } from '@testing-library/react-native';
import { useState } from 'react';
import { ProjectForm } from './ProjectForm';

type Invalid = Parameters<typeof ProjectForm>[0]['invalidField'];

function Owner({ field }: { field: NonNullable<Invalid>['field'] }) {
  const [invalidField, setInvalidField] = useState<Invalid>({ isValid: false, msg: 'Wrong', field });
  return (
    <ProjectForm
      entries={{ name: 'Pier', password: '', alias: '' }}
      onChange={() => {}}
      invalidField={invalidField}
      onErrorSettled={() => setInvalidField(undefined)}
      isInCloud={false}
      hasAlias
    />
  );
}

test.each([
  ['name', 'Project name'],
  ['password', 'Password of the devices'],
  ['alias', 'Name of the place'],
] as const)('the error at the %s goes once the user types there', (field, label) => {
  render(<Owner field={field} />);
  screen.getByText('Wrong');
  fireEvent.changeText(screen.getByLabelText(label), 'Harbour');
  expect(screen.queryByText('Wrong')).toBeNull();
});
