export enum OS {
  Unknown = 0,
  Windows = 1,
  Mac = 2,
}

/** Toggles that the program asks for by name. */
export enum PallexFeatureToggles {
  COLLECT_PEOPLECOUNT = 'CollectPeopleCount',
  FEEDBACK_ACTION = 'FeedbackAction',
}
