const keys = [
  ...(['localMode', 'configWifi', 'reboot', 'timedReboot', 'reset', 'configKestroPassword', 'setNetworkName'] as const),
  ...(['blockApp', 'internetAccess', 'wanControl', 'flowControl', 'alarmOnOff', 'lanControl', 'loopCheck'] as const),
  ...(['dhcpSnooping', 'remoteKestro', 'showCamera', 'smartScene', 'channelOptimize', 'mixNet', 'netTest'] as const),
  ...(['fiveGfirst', 'netRoaming', 'roamingTuning', 'diagnoise', 'speedTest', 'maintenance', 'netScore'] as const),
  ...(['offlineCheck', 'sceneGateWay', 'sceneAP', 'realTopo', 'cloudPrint', 'staBwList', 'staLoadBalance'] as const),
  ...(['vpnConfig', 'upgrade', 'shareNet', 'addDevice', 'conflictCheck', 'loqConflictCheck', 'smartCheck'] as const),
  ...(['deliveryReport', 'monitoring', 'countryCode'] as const),
];

/** The tools that a network may offer. A record's `skills` are the tools of its network. */
export type SkillName = (typeof keys)[number];

export const skillNames = Object.fromEntries(keys.map((key) => [key, key])) as { [Name in SkillName]: Name };

export const hasSkill = (skills: string[] | null | undefined, key: string): boolean =>
  Array.isArray(skills) && skills.includes(key);
