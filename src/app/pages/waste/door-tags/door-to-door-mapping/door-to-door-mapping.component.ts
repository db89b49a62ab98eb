import { Component, computed, inject } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { CurrentSecretariat } from '@app/providers/api-service/svm-in-use';
import { Loadable } from '@app/providers/loadable';
import { rememberedChoice } from '@app/providers/screens/screens';
import { ClusterItem, GateItem, clustersOf, doorsOfCluster } from '@app/town/doors/doors';
import { ownerHere } from '@app/town/svm-choice/owner-here';
import { SvmChoiceComponent } from '@app/town/svm-choice/svm-choice.component';
import { BLOCKS } from '@app/ui/blocks';
import { Modals } from '@app/ui/page/modals';
import { DoorTagComponent } from './door-tag.component';

/** The doors of a cluster with their ZELT tags. */
@Component({
  selector: 'app-door-to-door-mapping',
  imports: [BLOCKS, SvmChoiceComponent],
  templateUrl: './door-to-door-mapping.component.html',
  styleUrl: './door-to-door-mapping.component.css',
})
export default class DoorToDoorMappingComponent {
  private readonly api = inject(Api);
  private readonly modals = inject(Modals);
  private readonly inUse = inject(CurrentSecretariat);
  protected readonly here = ownerHere();
  protected readonly svm_id = computed(() => this.inUse.own()?.svm_id ?? this.here.owner().svm_id);
  protected readonly svm_nm = computed(
    () => this.inUse.own()?.svm_nm ?? this.inUse.name() ?? this.here.place().svm_nm,
  );

  protected readonly clusters = new Loadable<ClusterItem[]>([]);
  protected readonly cluster = rememberedChoice<ClusterItem | null>(() => null);
  protected readonly doors = new Loadable<GateItem[]>([]);

  protected load() {
    if (!this.svm_id()) return undefined;
    this.api.load(this.clusters, clustersOf(this.svm_id()), { quiet: true });
    return this.show(this.cluster());
  }

  /** Called when the user has chosen another secretariat. */
  protected begin() {
    this.cluster.set(null);
    return this.load();
  }

  protected show(cluster: ClusterItem | null) {
    this.cluster.set(cluster);
    return cluster && this.api.load(this.doors, doorsOfCluster(cluster.tu_id));
  }

  protected async open(door: GateItem) {
    const list = doorsOfCluster(this.cluster()!.tu_id);
    const tag = await this.modals.open<DoorTagComponent, string>(DoorTagComponent, { door, list });
    // Show the new tag at once: reloading the list may be slow.
    if (tag)
      this.doors.value.update((doors) => doors.map((it) => (it === door ? { ...it, zelt_tge_nu: tag } : it)));
    await this.show(this.cluster());
  }
}
