import NetInfo from '@react-native-community/netinfo';

NetInfo.configure({
  // Otherwise iPhones would keep asking a foreign server whether there is Internet, and nothing here uses that.
  reachabilityShouldRun: () => false,
  // Includes the name of the Wi-Fi, once the user has allowed the location.
  shouldFetchWiFiSSID: true,
});

export { NetInfo };
