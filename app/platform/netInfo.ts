import NetInfo from '@react-native-community/netinfo';

NetInfo.configure({
  // On iPhones it would ask a foreign server again and again whether there is Internet; nobody here wants to know.
  reachabilityShouldRun: () => false,
  // The name of the Wi-Fi; nothing comes until the user allows the location.
  shouldFetchWiFiSSID: true,
});

export { NetInfo };
