/*
 * Declares how deployments are read, added, changed and deleted, both directly and by way of an
 * animal or a collar. Parameters and answers that several operations use are built once as
 * constants and then combined in the table. The name given to a path parameter has to match the
 * placeholder in the path, which is why there are three separate id constants.
 */
import { Injectable } from '@angular/core';
import type { DeploymentDto, NewDeploymentDto } from '#common/records/items/deployment';
import { json, list, made } from '../frame/answers';
import { apiClass } from '../frame/api-class';
import { del, get, patch, post, put } from '../frame/operation';
import { body, flag, int64Path } from '../frame/parameters';
import { userPackage } from './package';

/**
 * Fills {id}, the deployment's own number; animalId and collarId below fill the placeholders of
 * the nested paths.
 */
const id = int64Path('id');
const animalId = int64Path('animalId');
const collarId = int64Path('collarId');
/**
 * Adding, requesting, replacing and patching share this body, so a change to its type reaches four
 * operations.
 */
const deployment = body<NewDeploymentDto>('deploymentDto');
/** Without it, the service refuses a change that would delete the animal as well. */
const confirmAnimalDeletion = flag('confirmAnimalDeletion');
const one = json<DeploymentDto>();
const many = list<DeploymentDto>();

/**
 * The two active-deployment reads name no answer type, unlike the lists beside them. The
 * confirmation flag comes last in the three operations that take it.
 */
@Injectable({ providedIn: 'root' })
export class Deployments extends apiClass(userPackage, {
  getAllDeployments: get('/deployments', [], many),
  getDeploymentById: get('/deployments/{id}', [id], one),
  getDeploymentsByAnimalId: get('/animals/{animalId}/deployments', [animalId], many),
  getDeploymentsByCollarId: get('/collars/{collarId}/deployments', [collarId], many),
  getActiveDeploymentByAnimalId: get('/animals/{animalId}/deployments/active-deployment', [animalId]),
  getActiveDeploymentByCollarId: get('/collars/{collarId}/deployments/active-deployment', [collarId]),
  addDeploymentToAnimal: post('/animals/{animalId}/deployments', [animalId, deployment], made<DeploymentDto>()),
  requestForDeploymentByAnimalId: post('/animals/{animalId}/deployments/request-for-deployment', [
    animalId,
    deployment,
  ]),
  updateDeployment: put('/deployments/{id}', [id, deployment, confirmAnimalDeletion], one),
  patchDeployment: patch('/deployments/{id}', [id, deployment, confirmAnimalDeletion]),
  deleteDeployment: del('/deployments/{id}', [id, confirmAnimalDeletion]),
}) {}
