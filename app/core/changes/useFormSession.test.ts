import { renderHook } from '@testing-library/react-native';
import * as navigation from '#/core/navigation';
import { useFormSession } from './useFormSession';

const back = jest.spyOn(navigation, 'back').mockImplementation();
const draw = (form: string) =>
  renderHook(({ form }: { form: string }) => useFormSession({ key: 'lan' }, form, 'as it was'), {
    initialProps: { form },
  });

test.each([
  ['closes with what it has sent', 'typed', true, 'typed', 1],
  ['stays for what was typed since', 'typed', true, 'typed on', 0],
  ['closes when it was opened again meanwhile', 'as it was', false, 'as it was', 1],
  ['stays when something was typed there', 'as it was', false, 'typed', 0],
])('a form %s', (_, firstText, isSender, lastText, times) => {
  back.mockClear();
  const { result, rerender } = draw(firstText);
  const { noteTry, leave } = result.current;
  if (isSender) noteTry();
  rerender({ form: lastText });
  // A form that has sent nothing itself closes by its latest `leave`.
  (isSender ? leave : result.current.leave)();
  expect(back).toHaveBeenCalledTimes(times);
});
