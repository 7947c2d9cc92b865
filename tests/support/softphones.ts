export { CallPrograms, openLine } from '../../simulator/softphone-helper/call-programs';
