/*
 * Shows the state of a producing machine and lets the player take its products. The controller
 * holds what is made and how many are stored; this entity turns that into an animation and a
 * progress meter, which loads separately and has to be moved, layered and hidden along with the
 * machine. To take a product, it first finds an empty place nearby and then passes the request to
 * the controller. A click of the right kind opens the form for gathering instead.
 */
using MergeItem;

namespace Vantry.Game;

/// <summary>A machine that makes items by itself, and stores them until the player takes them out.</summary>
public sealed class AutoMachineEntity : MergeItemEntity
{
    private const float c_AboveProduct = 5.6f;

    private readonly EntityWidget<UIProgressMeterAutoMachineEntity> m_UIProgressMeterAutoMachine = new();

    /// <summary>
    /// Null if the controller is missing or of another type, which is why its users test it first.
    /// </summary>
    public new AutoMachineItemCtrl? Ctrl => base.Ctrl as AutoMachineItemCtrl;

    /// <summary>Shows what the machine makes and how much it has stored.</summary>
    public void UpdateUIProgressMeterAutoMachineEntity()
    {
        if (MapMgr.Instance.isFriendMap || Dead || Ctrl is not { } ctrl)
        {
            return;
        }

        Log.Warning("ItemId = " + ItemId);
        // An id of 0 means that nothing is being made, so the meter goes and the machine rests.
        if (ctrl.SpawnEntityId == 0)
        {
            HideUIProgressMeterAutoMachineEntity();
            AnimComponent.PlayIdleAnim();
            return;
        }

        if (ctrl.SpawnEntityCount == Info.AutoMachineCapacity)
        {
            AnimComponent.PlayFullAnim(true);
        }
        else
        {
            AnimComponent.PlayWorkAnim(true);
        }

        // A meter that is still loading needs nothing here: its OnShow calls Refresh, which reads
        // the controller at that moment and so shows the current count.
        if (m_UIProgressMeterAutoMachine.Entity is { } meter)
        {
            Refresh(meter);
        }
        else if (!m_UIProgressMeterAutoMachine.IsLoading)
        {
            var offset = GameUtility.GetEntityUIPosOffset(AnimComponent.AnimTarget, 0.5f, 1) - new Vector2(2, 0);
            m_UIProgressMeterAutoMachine.Show(
                "EntityUI/UIProgressMeterAutoMachine",
                id => new UIProgressMeterAutoMachineEntityData(id, Node.LocalPosition, offset, SortingLayers.ItemAndElf, 9)
                {
                    AutoMachineItemEntity = this,
                    OnShow = Refresh,
                }
            );
        }

        void Refresh(UIProgressMeterAutoMachineEntity shown) =>
            shown.UpdateUIProgress(ctrl.SpawnEntityCount, Info.AutoMachineCapacity, ctrl.SpawnEntityId);
    }

    public void HideUIProgressMeterAutoMachineEntity() => m_UIProgressMeterAutoMachine.Hide();

    /// <summary>Takes one product out of the machine.</summary>
    public void CreateRandomOne()
    {
        if (Ctrl is { SpawnEntityCount: > 0 } ctrl)
        {
            // A weather machine gives the last id in its list, or 0 if the list is empty; others
            // give what they are making.
            CreateTargetOne(ctrl.IsWeatherMachine ? Info.AutoMachinePreviousSpawnConfigIds.LastOrDefault() : ctrl.SpawnEntityId, null);
        }
    }

    public void CreateTargetOne(int targetId, Action? createCompleteAction)
    {
        if (Ctrl is not { } ctrl)
        {
            return;
        }

        var (w, h) = ItemMgr.GetSizeByConfigId(targetId);
        // The product's size decides which places fit. If none does, the player gets a message, no
        // request goes out and createCompleteAction isn't called.
        if (TileMgr.Instance.GetNearbyEmptyMetaTile(Node.LocalPosition.ToVector2(), 1, 1, -1, w, h) is not { } place)
        {
            TipsForm.ShowMessage(Texts.Get("Tips/NoEmptyTile"));
            return;
        }

        // Done before the request is passed on, with the same place whose lower left corner is
        // sent as the product's coordinates.
        place.SubscribeMetaTile();
        ctrl.NotifyServerCreateCheck(
            MachineTaking.OneProduct,
            [
                new C_AUTO_ITEM_GET_BREED_ITEMS
                {
                    ItemConfigId = targetId,
                    X = place.CoordXLowerLeft,
                    Y = place.CoordYLowerLeft,
                },
            ],
            [place],
            createCompleteAction
        );
    }

    public override void SetLoaclPos(Vector3 pos)
    {
        base.SetLoaclPos(pos);
        // The meter is an entity of its own and was placed by the machine's position when shown,
        // so it must be told of each change. Before it has loaded there is nothing to move.
        m_UIProgressMeterAutoMachine.Entity?.UpdatePos(pos);
    }

    public override void TryUpdateUILayerFollow(bool isTop)
    {
        base.TryUpdateUILayerFollow(isTop);
        m_UIProgressMeterAutoMachine.Entity?.UpdateLayer(SortingGroup);
    }

    public override void CheckClickInteractiveShowUI()
    {
        if (ItemDef.TapDouble)
        {
            // If the machine has products, the button is above them.
            ShowButton(
                "Common/Btn/Open",
                OffsetAbove(Ctrl is { SpawnEntityId: not 0 } ? c_AboveProduct : 1.2f),
                static data => data.IsShowClickToUseInteractiveUI = true
            );
        }
    }

    public override void TryClickGeneration(bool isDoubleClick, bool isCanContinue)
    {
        EndClickInteractiveShowUI(false);
        // The click must be of the item's kind: with TapDouble only a double click opens the form,
        // without it only a single one. A weather machine also needs the weather feature to be
        // unlocked.
        if (isDoubleClick == ItemDef.TapDouble && (Ctrl is not { IsWeatherMachine: true } || WeatherMgr.Instance.IsUnlocked))
        {
            GameEntry.UI.OpenUIForm(UIFormId.CollectionGatherForm, Ctrl);
        }
    }

    protected override void OnItemInit(ItemEntityData data)
    {
        base.OnItemInit(data);
        UpdateUIProgressMeterAutoMachineEntity();
    }

    protected override void OnHide(bool isShutdown, object? userData)
    {
        // The meter wouldn't be hidden by the base class, which doesn't know this widget.
        m_UIProgressMeterAutoMachine.Hide(isShutdown);
        base.OnHide(isShutdown, userData);
    }
}
