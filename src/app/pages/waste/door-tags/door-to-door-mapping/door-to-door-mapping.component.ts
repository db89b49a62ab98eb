import { Component, computed, inject } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { CurrentSecretariat } from '@app/providers/api-service/current-secretariat';
import { Loadable } from '@app/providers/loadable';
import { rememberedChoice } from '@app/providers/screens/screens';
import { ClusterItem, GateItem, clustersRoute, clusterDoorsRoute } from '@app/town/doors/doors';
import { ownerSelection } from '@app/town/svm-choice/owner-selection';
import { SvmChoiceComponent } from '@app/town/svm-choice/svm-choice.component';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { Modals } from '@app/ui/page/modals';
import { DoorTagComponent } from './door-tag.component';

/** The doors of a cluster with their ZELT tags. */
@Component({
  selector: 'app-door-to-door-mapping',
  imports: [UI_COMPONENTS, SvmChoiceComponent],
  templateUrl: './door-to-door-mapping.component.html',
  styleUrl: './door-to-door-mapping.component.css',
})
export default class DoorToDoorMappingComponent {
  private readonly api = inject(Api);
  private readonly modals = inject(Modals);
  private readonly currentSecretariat = inject(CurrentSecretariat);
  protected readonly ownerSelection = ownerSelection();
  protected readonly svm_id = computed(
    () => this.currentSecretariat.ownSvm()?.svm_id ?? this.ownerSelection.owner().svm_id,
  );
  protected readonly svm_nm = computed(
    () =>
      this.currentSecretariat.ownSvm()?.svm_nm ??
      this.currentSecretariat.name() ??
      this.ownerSelection.area().svm_nm,
  );

  protected readonly clusters = new Loadable<ClusterItem[]>([]);
  protected readonly selectedCluster = rememberedChoice<ClusterItem | null>(() => null);
  protected readonly doors = new Loadable<GateItem[]>([]);

  protected load() {
    if (!this.svm_id()) return undefined;
    this.api.load(this.clusters, clustersRoute(this.svm_id()), { quiet: true });
    return this.selectCluster(this.selectedCluster());
  }

  /** Called when the user has chosen another secretariat. */
  protected reloadClusters() {
    this.selectedCluster.set(null);
    return this.load();
  }

  protected selectCluster(cluster: ClusterItem | null) {
    this.selectedCluster.set(cluster);
    return cluster && this.api.load(this.doors, clusterDoorsRoute(cluster.tu_id));
  }

  protected async open(door: GateItem) {
    const list = clusterDoorsRoute(this.selectedCluster()!.tu_id);
    const newTag = await this.modals.open<DoorTagComponent, string>(DoorTagComponent, {
      door,
      listRoute: list,
    });
    // Show the new tag at once: reloading the list may be slow.
    if (newTag)
      this.doors.value.update((doors) =>
        doors.map((it) => (it === door ? { ...it, zelt_tge_nu: newTag } : it)),
      );
    await this.selectCluster(this.selectedCluster());
  }
}
