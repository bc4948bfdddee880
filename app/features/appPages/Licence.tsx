/*
 * Looks up a library by the name in the route and shows its text. An unknown name gives an empty
 * paragraph.
 */
import { useHeader } from '#/components/header/useHeader';
import type { ScreenProps } from '#/core/navigation';
import libraries from './licences.json';
import { Paragraphs } from './Paragraphs';

/** The licence of one library. */
export default function Licence({ route }: ScreenProps<'Licence'>) {
  const { name } = route.params;
  useHeader({ title: name });
  const text = libraries.find((library) => library.name === name)?.text ?? '';
  return <Paragraphs texts={[text]} />;
}
