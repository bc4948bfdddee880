import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import { Card } from '#/components/screen/Card';
import { space } from '#/components/theme';

/** A group of fields in a form. */
export const Fields = ({ children }: { children: ReactNode }) => <Card style={styles.card}>{children}</Card>;

const styles = StyleSheet.create({ card: { gap: space.l } });
