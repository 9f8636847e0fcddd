/*
 * Encodes each parameter of the demo devices with Code, parses it back and compares, then
 * validates the encoded field against the parameter's range.
 */
import { expect, test } from 'vitest';
import { Code } from '#common/parameters/code';
import { ParameterService } from '#common/parameters/parameter.service';
import { Validate } from '#common/parameters/validate';
import { buildDevice } from '../devices';
import { herd } from '../project/herd';
import { deviceTypes } from './device-types';
import { parameters } from './parameters';

test('every value of the demo devices survives the codec and lies in its range', () => {
  // The herd comes on top of one device per type, since its orders may set values of their own.
  const orders = [...deviceTypes.map(({ name }) => ({ id: 41001, type: name })), ...herd];
  for (const { parameterId, data } of orders.flatMap(
    (order) => buildDevice(order, Date.now()).parameterDataList ?? [],
  )) {
    const [parameter] = parameters.filter(({ id }) => id === parameterId);
    const field = Code.do(parameter, data);
    // Soft expectations let one run report every failing parameter by name.
    expect.soft(ParameterService.parse(parameter, field), parameter.name).toBe(data);
    expect.soft(Validate.do(field, parameter.validValueRange, parameter.value), parameter.name).toBe(true);
  }
});
