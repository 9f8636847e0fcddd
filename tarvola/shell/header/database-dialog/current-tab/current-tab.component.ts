/*
 * Loads the connection in use into a radio choice and a PostgreSQL form, and connects to whichever
 * type is chosen. Each answer from the shell goes through `show`, which fills the form and sets
 * `connection`; `canConnect` then compares the user's choice with that signal. After a failed
 * connect the tab is refilled only if the database did change, so that typed values survive.
 */
import { ChangeDetectionStrategy, Component, inject, signal, viewChild } from '@angular/core';
import { FormGroupDirective, NonNullableFormBuilder, ReactiveFormsModule, Validators } from '@angular/forms';
import { MatButtonModule } from '@angular/material/button';
import { MatInputModule } from '@angular/material/input';
import { MatRadioModule } from '@angular/material/radio';
import { MatTooltipModule } from '@angular/material/tooltip';
import { finalize, noop, type Observable } from 'rxjs';
import type { DatabaseConnectionDto } from '#common/records/desktop';
import { RoadService } from '#web/core/bridge/road.service';
import { DesktopFrontendProviderService } from '#web/core/desktop/desktop-frontend-provider';
import { rememberedForm } from './remembered-form';

type DatabaseType = DatabaseConnectionDto['type'];

/**
 * Compares only what tells one database from another, so a new motion folder makes no difference.
 * SQLite gives `["sqlite",null]`, as JSON writes a missing value in an array as null.
 */
const identity = (connection?: DatabaseConnectionDto) =>
  JSON.stringify([connection?.type, connection?.postgresConnection]);

/** Shows the database in use and switches to another. */
@Component({
  selector: 'desktop-current-tab',
  imports: [MatButtonModule, MatInputModule, MatRadioModule, MatTooltipModule, ReactiveFormsModule],
  templateUrl: './current-tab.component.html',
  styleUrl: './current-tab.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CurrentTabComponent {
  private readonly app = inject(RoadService).shell.app;
  private readonly provider = inject(DesktopFrontendProviderService);

  protected readonly connection = signal<DatabaseConnectionDto | undefined>(undefined);
  protected readonly selection = signal<DatabaseType>('sqlite');
  /**
   * The pattern keeps out texts such as `1e3` that `Number` would accept later; spaces around the
   * digits are fine, as `Number` ignores them.
   */
  protected readonly form = inject(NonNullableFormBuilder).group({
    host: ['', Validators.required],
    port: ['', [Validators.required, Validators.pattern(/^\s*\d{1,5}\s*$/), Validators.min(1), Validators.max(65_535)]],
    database: ['', Validators.required],
    username: ['', Validators.required],
    password: ['', Validators.required],
  });
  protected readonly fields = [
    { name: 'host', label: 'Host' },
    { name: 'port', label: 'Port' },
    { name: 'database', label: 'Database' },
    { name: 'username', label: 'User' },
    { name: 'password', label: 'Password' },
  ];

  private readonly formDirective = viewChild(FormGroupDirective);

  constructor() {
    this.reload();
  }

  reload(): void {
    this.app.getDatabaseConnection().subscribe({ next: (connection) => this.show(connection), error: noop });
  }

  protected select(type: DatabaseType): void {
    // A disabled form is never valid, which is why `canConnect` asks for validity only with
    // PostgreSQL.
    this.selection.set(type);
    if (type === 'postgres') this.form.enable();
    else this.form.disable();
  }

  protected canConnect(): boolean {
    const isAnotherType = this.selection() !== this.connection()?.type;
    return this.selection() === 'postgres' ? this.form.valid && (isAnotherType || this.form.dirty) : isAnotherType;
  }

  protected connect(): void {
    // Touching all fields makes the missing ones show their errors.
    if (!this.canConnect()) return this.form.markAllAsTouched();
    const connecting = this.selection() === 'sqlite' ? this.app.connectToSqlite() : this.connectToPostgres();
    // Both outcomes follow a synchronisation, which may have replaced what the pages show.
    connecting.pipe(finalize(() => this.provider.reload())).subscribe({
      next: () => this.reload(),
      error: () => this.reloadIfSwitched(),
    });
  }

  private connectToPostgres(): Observable<unknown> {
    const values = this.form.getRawValue();
    const settings = { ...values, port: Number(values.port) };
    // Written before the call, so the settings are remembered even if connecting fails.
    rememberedForm.write(settings);
    return this.app.connectToPostgres(settings);
  }

  /** The call may fail when the other database is in use already. */
  private reloadIfSwitched(): void {
    this.app.getDatabaseConnection().subscribe({
      next: (connection) => {
        if (identity(connection) !== identity(this.connection())) this.show(connection);
      },
      error: noop,
    });
  }

  private show(connection: DatabaseConnectionDto): void {
    // With SQLite in use there are no PostgreSQL settings to show, so those last submitted are
    // offered.
    const { host, port, database, username } = connection.postgresConnection ?? rememberedForm.read();
    // Only the directive forgets that the form was submitted, for which the emptied password would turn red.
    this.formDirective()?.resetForm();
    // Must follow `resetForm`, which would blank these values. The password is left out and so
    // returns to its initial empty text.
    this.form.reset({ host, port: port?.toString(), database, username });
    this.connection.set(connection);
    this.select(connection.type);
  }
}
