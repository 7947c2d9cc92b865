/** Made once with openssl, for a key that nobody kept. */
export const signingRequest = `-----BEGIN CERTIFICATE REQUEST-----
MIICfDCCAWQCAQAwNzEPMA0GA1UECgwGT3N0cmVsMSQwIgYDVQQDDBtNb3J2YSBW
aWRvcmEgNTAgKHNpbXVsYXRlZCkwggEiMA0GCSqGSIb3DQEBAQUAA4IBDwAwggEK
AoIBAQCwiuJROu6NdMS8f27KurtV2Fe1Sf3poqAJxdTmld0+IUQm+vSn311cnAzS
dONsOc6M79Sej7g/32wuLSpk60gKmzFpzg3OL4hxRwU/jc49qobZLjcVPL655Zac
ksLEnHQJ7Zz0HKedwo4p/kouOfGRW5P+2jR8lRvthe16q3M9LjrLQIbKgz+DE5xr
TW47EnZs+IY0Y1agmgvdTQsz4kaE7mkeoeiHKYDV0wFZ1PqfSLTCM+zZWtwQRpm0
7pRbrC5CC1ZnMvjPaxy1q9vjTYr79KHO7o90b0/vitC/kWJEbK5HaTbqM5aWTq+j
K4YauiOCsTReRe8Yo/i/HZAMJ/4xAgMBAAGgADANBgkqhkiG9w0BAQsFAAOCAQEA
hAqTOyN4ASyiPsXlcoLffUfAPBcBMk7oeAn5AywmURChdZB9hvKMsM14WV53LiaH
hzfn7mht6kSWk/Y41sMOxPBOSh6uw0KvSKEvKOgAfc+fPYrcpM3mBWXyuz/pDla+
xlowg/PgcsePToUkxTvCreDMPTy+mizgPj1s3UqwC+ebkOOr6k3C/8tZvb/ZIsBn
dJRbh3kvMLhISkffDpHx+zuwozbfviAl9rcXNVd09krMlXqO92HqEBt4wJ9dXwYn
9r6OaLyylbcVMNTAUTJXODAZcWzyZdEz4cBbTNuDGiXydBITPXdru/23kAFGcuye
Kfk2LG7nLRlKvU5L/AzJyQ==
-----END CERTIFICATE REQUEST-----
`;

/** Of the same key: Node reads certificates, but no requests. */
export const signingKey = `-----BEGIN PUBLIC KEY-----
MIIBIjANBgkqhkiG9w0BAQEFAAOCAQ8AMIIBCgKCAQEAsIriUTrujXTEvH9uyrq7
VdhXtUn96aKgCcXU5pXdPiFEJvr0p99dXJwM0nTjbDnOjO/Uno+4P99sLi0qZOtI
Cpsxac4Nzi+IcUcFP43OPaqG2S43FTy+ueWWnJLCxJx0Ce2c9BynncKOKf5KLjnx
kVuT/to0fJUb7YXteqtzPS46y0CGyoM/gxOca01uOxJ2bPiGNGNWoJoL3U0LM+JG
hO5pHqHohymA1dMBWdT6n0i0wjPs2VrcEEaZtO6UW6wuQgtWZzL4z2sctavb402K
+/Shzu6PdG9P74rQv5FiRGyuR2k26jOWlk6voyuGGrojgrE0XkXvGKP4vx2QDCf+
MQIDAQAB
-----END PUBLIC KEY-----
`;
