import type { Ref } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import { getS2b2cUrl } from '#/services/cloud/hosts';
import { type Fields, getSession, withFields } from '#/services/cloud/pageSession';
import { OvraWebView, type OvraWebViewRef } from './OvraWebView';

type Params = Record<string, unknown>;

type Props = {
  ref?: Ref<OvraWebViewRef>;
  /** The part after "#", such as "/topo". */
  path: string;
  groupId: string | number | undefined;
  fields?: Fields;
  /** Handlers for the page's commands. Other messages are ignored. */
  commands: Record<string, (params: Params, type: string) => void>;
  onLoadEnd?: () => void;
  style?: StyleProp<ViewStyle>;
};

const parse = (text: string): { command?: unknown; payload?: { type?: unknown; params?: Params } } => {
  try {
    return JSON.parse(text) ?? {};
  } catch {
    return {};
  }
};

/**
 * Shows a page of the cloud that draws how a network's devices are connected. `commands`: what the application does
 * when the page asks for it, by the command's name.
 */
export function TopologyPage({ ref, path, groupId, fields, commands, onLoadEnd, style }: Props) {
  const address = withFields(`${getS2b2cUrl()}/#${path}`, { accessKey: getSession().key, groupId, ...fields });
  return (
    <OvraWebView
      ref={ref}
      source={{ uri: address }}
      style={style}
      onLoadEnd={onLoadEnd}
      onMessage={({ nativeEvent }) => {
        const { command, payload } = parse(nativeEvent.data);
        if (typeof command !== 'string' || !Object.hasOwn(commands, command)) return;
        commands[command]?.(payload?.params ?? {}, `${payload?.type ?? ''}`);
      }}
    />
  );
}
