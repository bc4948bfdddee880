/*
 * Keeps the typed text for the field and reports each change to the parent. Frame properties go to
 * the question frame, all others to the input.
 */
import { type ComponentProps, useState } from 'react';
import { StyleSheet } from 'react-native';
import { FormInput } from '#/components/form/FormInput';
import { space } from '#/components/theme';
import { I18n } from '#/core/text/I18n';
import { type FrameProps, QuestionFrame } from './QuestionFrame';

type Props = FrameProps &
  Omit<ComponentProps<typeof FormInput>, 'value' | keyof FrameProps> & {
    /**
     * The text at the start; later changes to it don't reach the field.
     */
    value?: string;
    onValueChange: (text: string) => void;
  };

/** A question with a free text as its answer. */
export function EssayQuestion({
  title,
  required,
  isMissing,
  iconName,
  fontName,
  value = '',
  onValueChange,
  ...input
}: Props) {
  const [text, setText] = useState(value);
  // The caller's properties come last, so they can replace the length limit, the placeholder and
  // even the change handler, which would then have to report the text itself.
  return (
    <QuestionFrame {...{ title, required, isMissing, iconName, fontName }} style={styles.area}>
      <FormInput
        value={text}
        onChangeText={(newText) => {
          setText(newText);
          onValueChange(newText);
        }}
        maxLength={300}
        multiline
        accessibilityLabel={title}
        placeholder={I18n.t('userCenterIntl.yourAnswer')}
        {...input}
      />
    </QuestionFrame>
  );
}

const styles = StyleSheet.create({ area: { paddingHorizontal: space.l, paddingBottom: space.s } });
