/*
 * Holds the words of the licence agreement, of the data processor agreement and of its two
 * schedules as constants, without any logic. `TermsConditionsComponent` takes the whole module as
 * one object for its template, so the names of the exports are what the template goes by. The
 * texts lean on each other: terms defined in one are used in the next, and some clauses point to
 * 'the data processor agreement below' or to a schedule by its number, so they have to be shown in
 * a fitting order.
 */
import { type LegalSection } from './legal-text';

/**
 * Plain paragraphs that stand before the numbered sections, so they have neither titles nor
 * numbers. The second one introduces 'Licensee' and 'Licensor', which the later texts use without
 * explaining them again; a change of either word has to be made throughout. The type allows
 * strings only, so a link cannot be put here.
 */
export const opening: readonly string[] = [
  'IMPORTANT NOTICE: PLEASE READ THIS AGREEMENT BEFORE YOU INSTALL OR USE MORVA PALLEX.',
  'This agreement is made between you, the person or the organisation that installs or uses the software (the "Licensee"), and Morva, the maker of the software (the "Licensor").',
  'BY INSTALLING OR USING THE SOFTWARE YOU ACCEPT THIS AGREEMENT. IF YOU DO NOT ACCEPT IT, DO NOT INSTALL THE SOFTWARE, AND REMOVE IT WHERE IT IS INSTALLED.',
];

/**
 * Each entry starts with the term it defines, in quotes, and the later texts write that term with
 * capitals wherever they mean it in this sense. 'Personal Data', 'Services' and 'Device' also
 * carry over into the data processor agreement and its schedules, so narrowing one here changes
 * the meaning there too. 'Controller' and 'Processor' are defined in `processorOpening` instead.
 */
export const definitions: readonly string[] = [
  '"Software" means Morva Pallex, its updates and the documentation that comes with it.',
  '"Device" means an audio or video product of the Licensor that the Software works with.',
  '"Personal Data" means any information about an identified or identifiable person.',
  '"Services" means the online services of the Licensor that the Software uses, such as the supply of updates.',
];

/**
 * The order is the numbering: 'Termination' is the sixth entry, so its title shows as '6.', and
 * its clause about thirty days is 6.2 where clauses are numbered. A section put in earlier moves
 * all later numbers, which does no harm as long as the clauses refer to each other by name, as
 * they do now. Titles also serve as the keys by which `LegalSectionsComponent` tracks sections, so
 * they have to differ within a list.
 */
export const licence: readonly LegalSection[] = [
  {
    title: 'Grant and scope of the licence',
    clauses: [
      'The Licensor grants the Licensee a free, non-exclusive licence to install the Software and to use it with Devices.',
      'The Licensee may install the Software on any number of computers that the Licensee owns or manages.',
      'Modules of third parties within the Software are licensed under their own terms, which are available from the help page.',
    ],
  },
  {
    title: "The Licensee's undertakings",
    clauses: [
      'The Licensee may not (a) sell, rent or lend the Software, (b) remove notices of rights from it, or (c) use it to break the law.',
      'The Licensee may not take the Software apart or change it, except where the law allows it regardless of this agreement.',
      'An organisation makes sure that those who use the Software on its behalf know and follow this agreement.',
    ],
  },
  {
    title: "The Licensor's rights",
    clauses: [
      'The Licensor may change the Software and the Services, and may end the support of old versions.',
      'The Software may look for updates of itself and of Devices. Settings within the Software tell which of them are installed without a further question.',
    ],
  },
  {
    title: 'Intellectual property rights',
    clauses: [
      'All rights in the Software belong to the Licensor and its suppliers. The Software is licensed, not sold.',
      'Names and marks of the Licensor may be used only to refer to its products.',
    ],
  },
  {
    title: "The Licensor's liability",
    clauses: [
      'The Software is provided as it is, without a promise that it is free of errors or fit for a certain purpose.',
      'The Licensor is not liable for indirect losses such as lost profit, lost data or interrupted business.',
      'Nothing in this agreement limits a liability that cannot be limited by law.',
    ],
  },
  {
    title: 'Termination',
    clauses: [
      'The Licensee may end this agreement at any time by removing the Software.',
      'The Licensor may end it in writing if the Licensee breaks it and does not put this right within thirty days.',
      'When the agreement ends, all copies of the Software have to be removed.',
    ],
  },
  {
    title: 'Transfer of rights and obligations',
    clauses: [
      'The Licensee may pass the licence on only together with the Device that the Software is used with.',
      'The Licensor may pass on its rights and obligations to another company of its group.',
    ],
  },
  {
    title: 'Notices',
    clauses: [
      'The Licensor may notify the Licensee within the Software or on its web site.',
      "Notices to the Licensor are sent to the address on the Licensor's web site.",
    ],
  },
  {
    title: "Events outside the Licensor's control",
    clauses: [
      'The Licensor is not responsible for a failure that is caused by an event outside its reasonable control, such as the failure of a public network.',
      'Its obligations rest for as long as the event lasts.',
    ],
  },
  {
    title: 'Waiver',
    clauses: [
      'A party that does not insist on a right at once does not lose it.',
      'A right is given up only in writing.',
    ],
  },
  {
    title: 'Severability',
    clauses: ['If a part of this agreement is found to be invalid, the other parts remain in force.'],
  },
  {
    title: 'Entire agreement',
    clauses: [
      'This agreement and the documents that it names are the whole agreement between the parties about the Software.',
      'They take the place of everything that was said or written about it before.',
    ],
  },
  {
    title: 'Personal data protection',
    clauses: [
      'The privacy policy tells how the Licensor uses Personal Data for its own purposes.',
      'Where the Licensor handles Personal Data on behalf of the Licensee, the data processor agreement below applies.',
    ],
  },
  {
    title: 'Confidentiality',
    clauses: [
      'Each party keeps secret what it learns about the business of the other party and what is not public.',
      'This does not hold for what a party has to disclose by law.',
    ],
  },
  {
    title: 'Law and jurisdiction',
    clauses: [
      'This agreement is governed by the law of the country in which the Licensor has its registered office.',
      'Disputes are settled by the courts of that country. Rights of consumers under the law of their own country remain untouched.',
    ],
  },
];

/**
 * Defines 'Controller' and 'Processor' for the agreement that follows. The last sentence leads
 * over to 'the following', so it has to stay last and be shown right before `processorAgreement`.
 */
export const processorOpening: readonly string[] = [
  'This agreement applies where an organisation uses the Services to manage Devices.',
  'The organisation is the data controller (the "Controller"): it decides why and how Personal Data is processed.',
  'The Licensor is the data processor (the "Processor"): it processes Personal Data on behalf of the Controller.',
  'Both parties want to protect the rights of the persons whose data is processed.',
  'They have therefore agreed on the following.',
];

/**
 * A list of its own, so its numbers start again at 1 instead of going on from the licence. The
 * last two sections have a single clause each and are marked as unnumbered: where clauses are
 * numbered, 'Sub-processors' has 4.1 and 4.2, but the clause under '5. Anonymization of personal
 * data' stands without a 5.1. The clauses name schedule 1 for the processing and schedule 2 for
 * the protection of data, so these two must not change places.
 */
export const processorAgreement: readonly LegalSection[] = [
  {
    title: 'Scope',
    clauses: [
      'The Processor processes Personal Data only to provide the Services, as schedule 1 describes.',
      'This agreement and the use of the Services are the instructions of the Controller.',
    ],
  },
  {
    title: "The data controller's obligations",
    clauses: [
      'The Controller makes sure that there is a legal basis for the processing.',
      'The Controller informs the persons whose data is processed.',
    ],
  },
  {
    title: "The data processor's general obligations",
    clauses: [
      'The Processor keeps Personal Data secret and protects it as schedule 2 describes.',
      'The Processor reports a breach of Personal Data to the Controller without undue delay.',
      'The Processor helps the Controller to answer requests of persons whose data is processed.',
    ],
  },
  {
    title: 'Sub-processors',
    clauses: [
      'The Processor may engage other processors that are bound by the same obligations.',
      'The Processor tells the Controller of a new sub-processor in advance, and the Controller may object.',
    ],
  },
  {
    title: 'Anonymization of personal data',
    isUnnumbered: true,
    clauses: [
      'The Processor may make data anonymous and use it to improve its products. Such data no longer relates to any person.',
    ],
  },
  {
    title: 'Deletion upon termination',
    isUnnumbered: true,
    clauses: [
      'When the use of the Services ends, the Processor deletes the Personal Data, unless the law requires that it is kept.',
    ],
  },
];

/**
 * Speaks of 'this schedule', so it makes sense only inside the schedule, ahead of the entries of
 * `processing`.
 */
export const processingOpening = 'This schedule describes the processing under the data processor agreement.';

/**
 * Unlike the sections above, these entries carry their letters in the title, and nothing derives
 * them from the place. An entry put in after 'b)' therefore means that 'c)' and 'd)' have to be
 * changed by hand. Each has one text instead of clauses, so the list does not fit
 * `LegalSectionsComponent`, which would also put a number before the letter. 'None.' is written
 * out, so that the last category is answered and not left open.
 */
export const processing: readonly { readonly title: string; readonly text: string }[] = [
  {
    title: 'a) Purpose and nature of the processing',
    text: 'Personal Data is stored and shown so that the Controller can manage, update and support its Devices.',
  },
  {
    title: 'b) Categories of data subjects',
    text: 'Employees of the Controller and others who use its Devices.',
  },
  {
    title: 'c) Categories of personal data',
    text: 'Names of users and computers, network addresses, serial numbers and settings of Devices, and how Devices are used.',
  },
  {
    title: 'd) Special categories of data',
    text: 'None.',
  },
];

/**
 * With 'at least' the list below is a minimum: a further measure leaves this sentence true, while
 * taking one out withdraws something the agreement promises.
 */
export const securityOpening = 'The Processor takes at least the following measures.';

/**
 * The third section of `processorAgreement` refers to these measures as schedule 2. The entries
 * have no numbers and do not refer to one another, so their order is free, except that the last
 * one speaks of all the measures and reads best at the end.
 */
export const securityMeasures: readonly string[] = [
  'Access to Personal Data is given only to those who need it for their work.',
  'Everybody with access signs in with an account of their own and a second factor.',
  'Access rights are reviewed regularly and withdrawn when they are no longer needed.',
  'Data is encrypted on its way over public networks.',
  'Stored data is encrypted.',
  'Systems are kept up to date, and security updates are installed without delay.',
  'Systems are protected against harmful software.',
  'Networks are divided and guarded by firewalls.',
  'Access to data is logged, and the logs are reviewed.',
  'Data is backed up, and restoring it is tested.',
  'Buildings and server rooms are locked and watched.',
  'Staff are trained in data protection and bound to secrecy.',
  'Incidents are handled by a documented procedure.',
  'The measures are tested and improved at least once a year.',
];
