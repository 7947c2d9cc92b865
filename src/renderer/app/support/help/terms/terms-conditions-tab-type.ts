/** The position of each text's tab, also in the page's address. */
export enum TermsConditionsTabType {
  EndUserLicenseTab = 0,
  PrivacyPolicyTab = 1,
}
