/*
 * Tests parameters against a fixed group of settings: basic or advanced mode, granted rights, and
 * the kind of user or factory parameter. A parameter is shown only if it passes all three tests.
 * The modes on offer are worked out separately, from access and subsystem visibility alone, so the
 * current mode does not remove the other from the choice.
 */
import type { ParameterConfigDto, ParameterDto, SubsystemDto } from '#common/records/catalogue/parameter';
import type { UserAccess } from '#common/records/enumerations/catalogue';
import type { BasicOrAdvanced, UserOrFactory } from './parameter-view-types';

export interface ParameterFilterSettings {
  configs?: readonly ParameterConfigDto[] | null;
  subsystems?: readonly SubsystemDto[] | null;
  /** By subsystem identifier; false hides the subsystem. */
  userSubsystemVisibility?: readonly (boolean | null | undefined)[] | null;
  userAccess?: readonly UserAccess[] | null;
  userOrFactory?: UserOrFactory | null;
  basicOrAdvanced?: BasicOrAdvanced | null;
  isRemote: boolean;
}

/** Decides which parameters a user gets to see. */
export class ParameterFilter {
  constructor(private readonly settings: ParameterFilterSettings) {}

  shows(parameter: ParameterDto): boolean {
    // Only "basic" holds anything back; with "advanced", null or undefined, basic and advanced
    // parameters both pass.
    const suitsMode = this.settings.basicOrAdvanced !== 'basic' || !parameter.advanced;
    return suitsMode && this.matchesUserAccess(parameter) && this.suitsUserType(parameter);
  }

  /** Which of the two kinds there are among the parameters within reach. */
  modesAmong(parameters: readonly ParameterDto[]): BasicOrAdvanced[] {
    const reachable = parameters.filter((parameter) => this.matchesUserAccess(parameter) && !this.isHidden(parameter));
    // The set drops repeats, so the result has at most two entries, in the order in which they are
    // first met. It is empty if nothing is reachable.
    return [...new Set(reachable.map(({ advanced }): BasicOrAdvanced => (advanced ? 'advanced' : 'basic')))];
  }

  private matchesUserAccess(parameter: ParameterDto): boolean {
    const { userAccess } = this.settings;
    // Without a list of rights there is no limit, and the configs are not consulted.
    return !userAccess || this.hasAccess(parameter, userAccess);
  }

  private suitsUserType(parameter: ParameterDto): boolean {
    const { write = false, obsolete, isAvailableAsUserParameter = false } = parameter;
    const isUserWritable = write && isAvailableAsUserParameter && !this.isHidden(parameter);
    // A missing setting counts as "all".
    switch (this.settings.userOrFactory ?? 'all') {
      case 'all':
        return !this.isHidden(parameter);
      case 'allFactory':
        // The one case that ignores whether the subsystem is hidden.
        return write && !obsolete;
      case 'allUser':
        return isUserWritable && !obsolete;
      default:
        return (
          isUserWritable &&
          this.hasAccess(parameter, this.settings.isRemote ? ['WRITE_REMOTE'] : ['WRITE_REMOTE', 'WRITE_LOCAL'])
        );
    }
  }

  /** Every device type that has the parameter must grant one of the rights. Until they are known, none does. */
  private hasAccess({ id }: ParameterDto, rights: readonly (UserAccess | undefined)[]): boolean {
    const { configs } = this.settings;
    // Configs of other parameters pass the test, so a parameter that no config mentions is
    // granted. If two configs mention it with WRITE_REMOTE and READ_REMOTE, asking for
    // WRITE_REMOTE fails because of the second.
    return configs?.every(({ parameterId, userAccess }) => parameterId !== id || rights.includes(userAccess)) ?? false;
  }

  private isHidden({ subsystemId }: ParameterDto): boolean {
    const { subsystems, userSubsystemVisibility } = this.settings;
    const subsystem = subsystems?.find(({ id }) => id === subsystemId);
    // Only an explicit false hides. An unknown subsystem, a missing list, or a null or absent
    // entry leaves the parameter visible.
    return subsystem !== undefined && userSubsystemVisibility?.[subsystem.identifier] === false;
  }
}
