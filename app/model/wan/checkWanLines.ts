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
  if (isSupportWanTag && (isTagged !== !!wantedLine.vlanTagging || (isTagged && vlanId !== wantedLine.vlanId)))
    return true;
  const reportedLine = { ...currentLine, user: currentLine.user ?? currentLine.username };
  return fieldsOf(wantedLine.proto).some((field) => wantedLine[field] !== reportedLine[field]);
};

/**
 * Checks whether the lines in use can work as they were entered, and whether any of them differs from what the device
 * has. The text names the first line that can't work. Lines for which `isKept` returns true are at work already: they
 * need no entry, and are only compared with the others.
 */
export const checkWanLines = (
  inUse: string[],
  { wanConfigMap, isSupportWanTag }: Pick<WanRequest, 'wanConfigMap' | 'isSupportWanTag'>,
  wanConfig: WanConfig[] = [],
  isKept: (wan: string) => boolean = () => false,
): Validity & { isConfigChange: boolean } => {
  const refuse = (wan: string, reason: string) => ({
    isValid: false,
    msg: I18n.t('createNet.lineFault', { wan, reason }),
    isConfigChange: false,
  });
  const subnets = new Map<string, string>();
  const vlans = new Map<string, string>();
  // A line that is at work but no longer in use has to be removed.
  let isConfigChange = wanConfig.some(({ wanName = '', proto }) => proto !== 'none' && !inUse.includes(wanName));
  for (const wan of inUse) {
    const currentLine = wanConfig.find(({ wanName }) => wanName === wan);
    const isOld = isKept(wan);
    const line = wanConfigMap[wan] ?? (isOld ? currentLine : undefined);
    if (!line) return refuse(wan, I18n.t('createNet.chooseMode'));
    const { proto, user, password, ip = '', gateway, mask = '', dns, vlanTagging, vlanId = '' } = line;
    const { isValid, msg } = checkNetworkValid(proto, user, password, ip, gateway, mask, dns);
    if (!isValid && !isOld) return refuse(wan, msg);
    if (isSupportWanTag && vlanTagging) {
      if (!vlanId && !isOld) return refuse(wan, I18n.t('createNet.wanTagVlanNull'));
      if (!checkWanTagVlan(vlanId) && !isOld) return refuse(wan, I18n.t('createNet.wanTagVlanErrorTip'));
      const other = vlans.get(vlanId);
      if (other && !(isOld && isKept(other)))
        return refuse(wan, I18n.t('createNet.vlanExistTip', { wan1: wan, wan2: other }));
      vlans.set(vlanId, wan);
    }
    if (proto === 'static') {
      const subnet = getGateway(ip, mask);
      const other = subnets.get(subnet);
      if (other && !(isOld && isKept(other)))
        return { ...refuse(wan, ''), msg: I18n.t('createNet.sameSubnet', { wan1: wan, wan2: other }) };
      subnets.set(subnet, wan);
    }
    isConfigChange ||= !isOld && isChanged(line, currentLine, isSupportWanTag);
  }
  return { isValid: true, msg: '', isConfigChange };
};
