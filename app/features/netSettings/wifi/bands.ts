/*
 * Turns a Wi-Fi's radio numbers into a label for the user.
 */
import type { Ssid } from '#/services/device/wireless';

const bands: Record<string, string> = { '1': '2.4 GHz', '2': '5 GHz', '1,2': '2.4 + 5 GHz' };

/**
 * Without the spaces, "1, 2" matches "1,2"; unknown values give ''.
 */
export const bandsOf = ({ relatedRadio = '' }: Ssid): string => bands[relatedRadio.replaceAll(' ', '')] ?? '';
