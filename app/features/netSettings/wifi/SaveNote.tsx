import { Text } from 'react-native';
import { type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { sentences } from '#/core/text/phrases';

type Props<Name extends string> = {
  /** Errors by field: the fields may be out of sight. */
  faults: { [Field in Name]?: string };
  labels: { [Field in Name]?: string };
  children: string;
};

/** Says what saving does, or what is still wrong. */
export function SaveNote<Name extends string>({ faults, labels, children }: Props<Name>) {
  const [name] = Object.keys(faults) as Name[];
  if (!name) return <Text style={type.note}>{children}</Text>;
  return <Text style={[type.note, { color: Colors.danger5 }]}>{sentences(labels[name], faults[name])}</Text>;
}
