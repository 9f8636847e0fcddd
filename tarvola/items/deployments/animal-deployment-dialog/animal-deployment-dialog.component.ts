/*
 * Shows the form for editing, adding or assigning, and closes with the result built from it. The
 * type and the items in the dialog's data decide the wording and which choices are required.
 * Changes in the form feed the value signal, from which the current animal and collar, the species
 * list and the allowed days are computed. Choosing an animal or a collar clears clashing dates,
 * closes the deployment if another follows, and then proposes a name. Submitting does nothing
 * while the tooltip has a text.
 */
import { NgTemplateOutlet } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { ReactiveFormsModule } from '@angular/forms';
import { MatButtonModule } from '@angular/material/button';
import { MatCheckboxModule } from '@angular/material/checkbox';
import { MatDatepickerModule } from '@angular/material/datepicker';
import { MatIconModule } from '@angular/material/icon';
import { MatInputModule } from '@angular/material/input';
import { MatSelectModule } from '@angular/material/select';
import { MatTooltipModule } from '@angular/material/tooltip';
import { DateTime } from 'luxon';
import { map } from 'rxjs';
import { AgeClass, DeploymentEndType } from '#common/records/enumerations/item';
import type { AnimalDto } from '#common/records/items/animal';
import type { CollarDto } from '#common/records/items/device';
import { CardComponent } from '#web/shared/components/card/card.component';
import { DateHelper } from '#web/shared/dates/date-helper';
import { closeThrough } from '#web/shared/dialog/close-through';
import { DialogContent } from '#web/shared/dialog/dialog-content';
import { Translator } from '#web/shared/format/translator';
import { CalendarHeaderDirective } from '#web/shared/inputs/calendar-header/calendar-header.directive';
import { ColorPickerComponent } from '#web/shared/inputs/color-picker/color-picker.component';
import { OpenOnFocusDirective } from '#web/shared/inputs/datepicker/open-on-focus.directive';
import { compareItemsByName } from '#web/shared/kinds/compare-items';
import type { AnimalDeploymentData, AnimalDeploymentResult } from '../animal-deployment';
import { dateRules, dayEnd, dayStart } from './date-rules';
import { DecimalKeysDirective } from './decimal-keys.directive';
import {
  animalFields,
  createDeploymentForm,
  endFields,
  newAnimalId,
  shareFields,
  valuesOfAnimal,
  valuesOfDeployment,
} from './deployment-form';
import { deploymentResult } from './deployment-result';
import { submitTooltip } from './submit-tooltip';

const wording = {
  edit: { title: 'Edit Animal and Deployment', submit: 'Save' },
  add: { title: 'Add Animal and Deployment', submit: 'Create' },
  assignCollar: { title: 'Assign Collar to Animal', submit: 'Assign Collar' },
  assignAnimal: { title: 'Assign Animal to Collar', submit: 'Assign Animal' },
};

/** One form for an animal and one of its deployments. It sends nothing itself. */
@Component({
  selector: 'quillmark-animal-deployment',
  imports: [
    CalendarHeaderDirective,
    CardComponent,
    ColorPickerComponent,
    DecimalKeysDirective,
    MatButtonModule,
    MatCheckboxModule,
    MatDatepickerModule,
    MatIconModule,
    MatInputModule,
    MatSelectModule,
    MatTooltipModule,
    NgTemplateOutlet,
    OpenOnFocusDirective,
    ReactiveFormsModule,
  ],
  templateUrl: './animal-deployment-dialog.component.html',
  styleUrl: './animal-deployment-dialog.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class AnimalDeploymentDialogComponent extends DialogContent<AnimalDeploymentData, AnimalDeploymentResult> {
  protected readonly wording = wording[this.data.type];
  protected readonly Translator = Translator;
  protected readonly newAnimalId = newAnimalId;
  protected readonly today = DateTime.now();
  protected readonly sexes = ['MALE', 'FEMALE', 'UNKNOWN'] as const;
  protected readonly ages = Object.values(AgeClass);
  protected readonly endTypes = Object.values(DeploymentEndType);
  protected readonly collars = this.data.collars.toSorted(compareItemsByName);
  protected readonly animals = this.data.animals.toSorted(compareItemsByName);
  /** Editing an animal that has no deployment needs a collar, too. */
  protected readonly choices = {
    collar: !this.data.collar,
    animal: this.data.type === 'assignAnimal' && !this.data.animal,
  };

  protected readonly form = createDeploymentForm(this.choices);
  protected readonly controls = this.form.controls;
  /**
   * Reads the raw value because the one that valueChanges emits leaves out disabled controls, such
   * as the end fields of an open deployment.
   */
  protected readonly value = toSignal(this.form.valueChanges.pipe(map(() => this.form.getRawValue())), {
    initialValue: this.form.getRawValue(),
  });
  /**
   * The tooltip also depends on whether the form is pristine. That can change without a new value,
   * so this follows all events of the form and not just valueChanges.
   */
  protected readonly submitTooltip = toSignal(this.form.events.pipe(map(() => submitTooltip(this.form))), {
    initialValue: submitTooltip(this.form),
  });

  /**
   * The stored animal last chosen in the form, or undefined if that choice was a new one. It tells
   * onAnimalChosen whether the fields hold another animal's values.
   */
  private shownAnimal?: AnimalDto;
  /**
   * An animal given by the opener wins over the choice in the form. No match gives undefined,
   * which the rest of the code takes to mean a new animal.
   */
  private readonly animal = computed(
    () => this.data.animal ?? this.animals.find(({ id }) => id === this.value().animalId),
  );
  private readonly collar = computed(
    () => this.data.collar ?? this.collars.find(({ id }) => id === this.value().collarId),
  );
  /** An animal can have a species that is not on the list, of which only the id is known. */
  protected readonly speciesOptions = computed(() => {
    // A copy, since push and sort would otherwise change the opener's array.
    const options = [...this.data.animalSpeciesOptions];
    const own = this.animal()?.animalSpeciesId;
    // Without this entry valuesOfAnimal would find no species and leave the required field empty,
    // so an editable animal could not be saved.
    if (own && options.every(({ id }) => id !== own)) options.push({ id: own, english: 'Unlisted species' });
    return options.sort((first, second) => (first.english ?? '').localeCompare(second.english ?? ''));
  });
  /**
   * Leaves out the deployment being edited, so that its own days do not count as taken. For a new
   * deployment the id is undefined, and all stored ones stay in.
   */
  private readonly otherDeployments = computed(() =>
    [this.animal(), this.collar()]
      .flatMap((item) => item?.deployments ?? [])
      .filter(({ id }) => id !== this.data.deployment?.id),
  );
  protected readonly allowedDays = computed(() =>
    dateRules(this.value(), this.animal()?.deployments ?? [], this.otherDeployments()),
  );

  constructor() {
    super();
    // Much can have been entered. Only a button gives that up.
    closeThrough(this.dialogRef, () => !this.form.dirty && this.close());
    const { animal, deployment } = this.data;
    // Must be subscribed before closeDeployment is set below, because that call brings the end
    // fields into their first state. Disabled controls are not validated, so the required end date
    // does not block an open deployment.
    this.controls.closeDeployment.valueChanges.pipe(takeUntilDestroyed()).subscribe((isClosed) => {
      for (const name of endFields) this.controls[name][isClosed ? 'enable' : 'disable']();
    });
    // Patching leaves the form pristine, so a freshly opened dialog still reports no changes.
    if (animal) this.fillFrom(animal);
    if (deployment) this.form.patchValue(valuesOfDeployment(deployment));
    // One filled end field is enough to count as closed. An endLatitude of 0 counts as filled;
    // null, undefined and an empty text do not.
    this.controls.closeDeployment.setValue(endFields.some((name) => (deployment?.[name] ?? '') !== ''));
    // Disabled fields still appear in the raw value but are no longer validated, so a reader is
    // not held up by a name or species that is missing.
    if (animal?.role === 'READER') for (const name of animalFields) this.controls[name].disable();
    if (animal?.accessOnlyFromCollar) for (const name of shareFields) this.controls[name].disable();
  }

  /** A deployment that is followed by another cannot stay open. */
  protected closeIfFollowed(): void {
    // With a start on 2024-01-10 and another deployment starting on 2024-03-01, this ticks
    // closeDeployment, which enables the end fields and makes an end date required. It does not
    // untick it when the start moves later.
    const start = dayStart(this.value().startDate);
    const lastStart = DateHelper.deploymentsLastStartDate(this.otherDeployments());
    if (start && lastStart && start < lastStart) this.controls.closeDeployment.setValue(true);
  }

  protected onCollarChosen(): void {
    // Comes first, so that closeIfFollowed sees the start as it is after clearing and does nothing
    // if it is gone.
    this.clearTakenDates(this.collar());
    this.closeIfFollowed();
    this.proposeName();
  }

  /** What was entered about the deployment stays, and so does what was entered about a new animal before. */
  protected onAnimalChosen(): void {
    const animal = this.animal();
    this.clearTakenDates(animal);
    this.closeIfFollowed();
    // Going from a stored animal to a new one blanks the fields, so that the old values do not
    // pass to the new animal. If no stored animal was chosen before, the fields are left alone.
    if (animal || this.shownAnimal) this.fillFrom(animal ?? { id: newAnimalId });
    this.shownAnimal = animal;
    this.proposeName();
  }

  protected onColorChosen(color: string): void {
    // Setting a value from code does not make a control dirty. Without this, a new colour alone
    // would still count as no change.
    this.controls.selectedColor.markAsDirty();
    this.controls.selectedColor.setValue(color);
  }

  protected submit(): void {
    // The result is also undefined when the collar or the start is missing, and the dialog then
    // stays open.
    const result = !this.submitTooltip() && deploymentResult(this.data, this.form.getRawValue(), this.animal());
    if (result) this.close(result);
  }

  private fillFrom(animal: AnimalDto): void {
    this.form.patchValue(valuesOfAnimal(animal, this.speciesOptions()));
  }

  private clearTakenDates(item: AnimalDto | CollarDto | undefined): void {
    // Both dates are read before either is cleared, so the end is still checked against a start
    // that has just been removed.
    const taken = item?.deployments ?? [];
    const start = dayStart(this.value().startDate);
    const end = dayEnd(this.value().endDate);
    if (start && DateHelper.isDateInDeployments(start, taken)) this.controls.startDate.setValue(null);
    if (start && end && DateHelper.hasOverlap({ start, end }, taken)) this.controls.endDate.setValue(null);
  }

  /** Names a new animal after its species and collar, unless the user has. */
  protected proposeName(): void {
    const { species, animalId, name } = this.value();
    const collar = this.collar();
    // The name needs a collar's id, and a stored animal keeps its own name. For collar 1234 the
    // proposal is "Animal for Collar 1234", or "Red Deer 1234" once that species is chosen.
    if (!collar || (this.data.type !== 'add' && animalId !== newAnimalId)) return;
    if (name && this.controls.name.dirty) return;
    // Unlike a typed name, a proposed one leaves the field untouched, and so the next one can replace it.
    this.controls.name.reset(`${species ? Translator.species(species) : 'Animal for Collar'} ${collar.id}`);
  }
}
