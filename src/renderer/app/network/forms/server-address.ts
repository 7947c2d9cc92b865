const path = String.raw`(/[\w@%+\-!'|.~#?&;*$,/=]*)?`;
const octet = String.raw`(25[0-5]|2[0-4]\d|1\d\d|[1-9]?\d)`;
const name = String.raw`[a-z0-9]+([-.][a-z0-9]+)*\.[a-z]{2,5}`;
const host = String.raw`^(https?://)?(${octet}(\.${octet}){3}|${name})`;
const serverAddress = new RegExp(`${host}${path}$`);
const serviceAddress = new RegExp(String.raw`${host}(:\d{1,5})?${path}$`);

/** A name or an IPv4 address, as devices take it: the port is a field of its own. */
export const isServerAddress = (text: string): boolean => serverAddress.test(text);

export const isServiceAddress = (text: string): boolean => serviceAddress.test(text);
