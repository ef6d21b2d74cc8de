import { BlockList, isIP } from 'node:net';

const PRIVATE_RANGES = [
  ['0.0.0.0', 8],
  ['10.0.0.0', 8],
  ['100.64.0.0', 10],
  ['127.0.0.0', 8],
  ['169.254.0.0', 16],
  ['172.16.0.0', 12],
  ['192.168.0.0', 16],
  ['198.18.0.0', 15],
  ['224.0.0.0', 3],
  ['::', 127],
  ['fc00::', 7],
  ['fe80::', 10],
  ['ff00::', 8],
] as const;

// It also judges an IPv4 address that is written as an IPv6 one.
const privateRanges = new BlockList();
for (const [address, bits] of PRIVATE_RANGES) privateRanges.addSubnet(address, bits, familyOf(address));

/** On this computer or its local network. What is no IP address counts too. */
export function isPrivateAddress(address: string): boolean {
  return isIP(address) === 0 || privateRanges.check(address.replace(/%.*/, ''), familyOf(address));
}

function familyOf(address: string): 'ipv4' | 'ipv6' {
  return isIP(address) === 4 ? 'ipv4' : 'ipv6';
}
