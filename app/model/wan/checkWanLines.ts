import { getGateway } from '#/core/helpers/ipv4';
import type { Validity } from '#/core/helpers/validate';
import { I18n } from '#/core/text/I18n';
import { checkWanTagVlan } from '#/model/validators';
import { checkNetworkValid } from './checkNetworkValid';
import { fieldsOf } from './lineFields';
import type { WanConfig, WanRequest } from './WanConfig';

const isChanged = (wantedLine: WanConfig, currentLine: WanConfig | undefined, isSupportWanTag?: boolean): boolean => {
  if (!currentLine || currentLine.proto !== wantedLine.proto) return true;
  const isTagged = currentLine.vlanTagging ?? currentLine.tag === '1';
  const vlanId = `${currentLine.vlanId ?? currentLine.vlanid ?? ''}`;
  const isSameTag = isTagged === !!wantedLine.vlanTagging && (!isTagged || vlanId === wantedLine.vlanId);
  if (isSupportWanTag && !isSameTag) return true;
  const reportedLine = { ...currentLine, user: currentLine.user ?? currentLine.username };
  return fieldsOf(wantedLine.proto).some((field) => wantedLine[field] !== reportedLine[field]);
};

/** Returns why a line can't work as it was entered, or undefined. */
const faultOf = (line: WanConfig, isSupportWanTag?: boolean): string | undefined => {
  const { proto, user, password, ip, gateway, mask, dns, vlanTagging, vlanId = '' } = line;
  const { isValid, msg } = checkNetworkValid(proto, user, password, ip, gateway, mask, dns);
  if (!isValid) return msg;
  if (!isSupportWanTag || !vlanTagging) return undefined;
  if (!vlanId) return I18n.t('createNet.wanTagVlanNull');
  return checkWanTagVlan(vlanId) ? undefined : I18n.t('createNet.wanTagVlanErrorTip');
};

/**
 * Checks whether the Internet lines that the user has entered can work, and whether any of them differs from what the
 * device has (`isConfigChange`). The text names the first line that can't work. `isKept`: whether the user leaves a
 * line as it is on the device. It works there, so it is only checked for the VLAN or subnet of another line.
 */
export const checkWanLines = (
  namesInUse: string[],
  { wanConfigMap, isSupportWanTag }: Pick<WanRequest, 'wanConfigMap' | 'isSupportWanTag'>,
  wanConfig: WanConfig[] = [],
  isKept: (wan: string) => boolean = () => false,
): Validity & { isConfigChange: boolean } => {
  const refuse = (wan: string, reason: string) => ({
    isValid: false,
    msg: I18n.t('createNet.lineFault', { wan, reason }),
    isConfigChange: false,
  });
  const linesBySubnet = new Map<string, string>();
  const linesByVlan = new Map<string, string>();
  /** Returns the line that already has this VLAN or subnet, unless both lines are kept. */
  const findClash = (lines: Map<string, string>, key: string, wan: string) => {
    const otherWan = lines.get(key);
    lines.set(key, wan);
    return otherWan && isKept(wan) && isKept(otherWan) ? undefined : otherWan;
  };

  // The device may have a line that the user no longer wants: removing it is a change, too.
  let isConfigChange = wanConfig.some(({ wanName = '', proto }) => proto !== 'none' && !namesInUse.includes(wanName));
  for (const wan of namesInUse) {
    const currentLine = wanConfig.find(({ wanName }) => wanName === wan);
    const line = wanConfigMap[wan] ?? (isKept(wan) ? currentLine : undefined);
    if (!line) return refuse(wan, I18n.t('createNet.chooseMode'));
    const fault = isKept(wan) ? undefined : faultOf(line, isSupportWanTag);
    if (fault !== undefined) return refuse(wan, fault);

    const { proto, ip = '', mask = '', vlanTagging, vlanId = '' } = line;
    if (isSupportWanTag && vlanTagging) {
      const otherWan = findClash(linesByVlan, vlanId, wan);
      if (otherWan) return refuse(wan, I18n.t('createNet.vlanExistTip', { wan1: wan, wan2: otherWan }));
    }
    if (proto === 'static') {
      const otherWan = findClash(linesBySubnet, getGateway(ip, mask), wan);
      if (otherWan) {
        const msg = I18n.t('createNet.sameSubnet', { wan1: wan, wan2: otherWan });
        return { isValid: false, msg, isConfigChange: false };
      }
    }
    isConfigChange ||= !isKept(wan) && isChanged(line, currentLine, isSupportWanTag);
  }
  return { isValid: true, msg: '', isConfigChange };
};
