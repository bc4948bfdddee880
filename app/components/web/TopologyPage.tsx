import type { Ref } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import { getS2b2cUrl } from '#/services/cloud/hosts';
import { type Fields, getSession, withFields } from '#/services/cloud/pageSession';
import { OvraWebView, type OvraWebViewRef } from './OvraWebView';

type Params = Record<string, unknown>;

type Props = {
  ref?: Ref<OvraWebViewRef>;
  /** Behind the "#": "/topo". */
  path: string;
  groupId: string | number | undefined;
  fields?: Fields;
  /** What the page may ask for, by its commands; whatever else it says is dropped. */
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

/** A page of the cloud that draws how a network hangs together. */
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
