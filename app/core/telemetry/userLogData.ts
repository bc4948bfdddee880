export type LogEvent = { oprEvent: string; remark: string; oprEventE: string; remarkE: string };

/** An operation with its texts. The second pair is for the newer form of a page that has two. */
const event = (text: string): LogEvent => ({
  oprEvent: text,
  remark: text,
  oprEventE: `${text} (new)`,
  remarkE: `${text} (new)`,
});

const group = <K extends string>(moduleName: string, texts: Record<K, string>) => ({
  moduleName,
  ...(Object.fromEntries(Object.entries<string>(texts).map(([key, text]) => [key, event(text)])) as Record<
    K,
    LogEvent
  >),
});

/** The operations that are reported to the cloud's operation log, by module. */
export const userLogData = {
  experience: group('Experience', {
    ppskDemoEnd: 'Finished the PPSK demo',
    networkSharingEnd: 'Finished the network sharing demo',
    cloudSetupEnd: 'Finished the cloud setup demo',
  }),
  monitor: group('Monitor', { checkCamera: 'Opened the cameras', realTopo: 'Opened the real topology' }),
  toolBox: group('Toolbox', {
    addDevice: 'Opened adding devices',
    addDeviceFinish: 'Added a device',
    DHCPSnooping: 'Opened DHCP snooping',
    DHCPSnoopingFinish: 'Saved DHCP snooping',
    diagnose: 'Opened the diagnosis',
    flowCtrl: 'Opened flow control',
    flowCtrlFinish: 'Saved flow control',
    inspect: 'Opened the smart check',
    lanConfig: 'Opened the LAN settings',
    lanConfigFinish: 'Saved the LAN settings',
    loopPreventFinish: 'Saved loop prevention',
    networkRestore: 'Opened resetting the network',
    networkRestoreFinish: 'Reset the network',
    networkTest: 'Opened the walking test',
    networkTestStart: 'Started the walking test',
    projectName: 'Opened the project name',
    projectNameFinish: 'Saved the project name',
    rebootNet: 'Opened rebooting the network',
    rebootNetFinish: 'Rebooted the network',
    report: 'Opened the delivery report',
    scheduledRestart: 'Opened the scheduled reboot',
    speedTest: 'Opened the speed test',
    wanConfig: 'Opened the WAN settings',
    wanConfigFinish: 'Saved the WAN settings',
  }),
  project: group('Project', {
    myProject: 'Opened a project through the cloud',
    vanloProjectLocal: 'Opened a project locally',
    vanloSONSucc: 'Created a network',
  }),
  networkShare: group('Network sharing', {
    networkSharing: 'Shared a network',
    networkSharinglist: 'Opened sharing from the project list',
  }),
  optimization: group('Wireless optimization', {
    manualOptimizeFinish: 'Saved channels and power by hand',
    optStart: 'Started the optimization',
    optimization: 'Opened the optimization',
  }),
  wirelessConfig: group('Wi-Fi settings', {
    wifiDelete: 'Deleted a Wi-Fi network',
    wifiList: 'Opened the Wi-Fi networks',
    wifiNew: 'Added a Wi-Fi network',
    wifiSave: 'Saved a Wi-Fi network',
  }),
};
