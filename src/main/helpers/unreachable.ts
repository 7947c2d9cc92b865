/** How an operation of the maker's cloud fails while nothing says where the cloud is. */
export const unreachable = async (): Promise<never> => {
  throw new Error('No configuration URL available');
};
