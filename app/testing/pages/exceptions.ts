/** What pages may claim, as a part of "page: request: claim", and the reason. */
export const exceptions: [what: RegExp, reason: string][] = [
  [/: DHCP snooping$/, 'The line stands there, and says nothing of its state.'],
  [/: QK[A-Z]{3}\d+$/, "A device's serial number takes the place of its name."],
  [/^a home.*: owner@example\.com$/, "The account's address takes the place of the user's name."],
  [/^a home.*: Online$/, 'What a client is doing is left out. It is online.'],
  [/ > Living room: .*: (Mia|Jonas)'s? phone$/, 'Only the first clients are shown, and they come in another order.'],
  [/: Clients on cables are missing: the gateway doesn't list them$/, 'The page says that the list lacks them.'],
  [/ > Me( > Points)?: .*: 0( points)?$/, 'The points start at 0 until the cloud tells them.'],
  [/: (The access points need newer firmware.*|Upgrade first|Cancel)$/, 'The upgrade page tells whether there is any.'],
  [/ > Find out why: .*: The people on the network notice nothing$/, 'The page is still searching.'],
  [/^villa: .*: Badly: 0 Clients$/, 'The chart of the clients shows, which the project usually hides, and is right.'],
];
