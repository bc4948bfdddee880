import { StyleSheet } from 'react-native';
import { Button, type ButtonProps } from '#/components/kit/Button';
import { I18n } from '#/core/text/I18n';

/** The button at the head of a card that deletes what the card is about. Its label ends at the card's edge. */
export const DeleteButton = (props: Pick<ButtonProps, 'disabled' | 'loading' | 'onPress'>) => (
  <Button type="text" size="small" style={styles.button} {...props}>
    {I18n.t('common.delete')}
  </Button>
);

const styles = StyleSheet.create({ button: { width: 'auto', paddingHorizontal: 0, borderWidth: 0 } });
