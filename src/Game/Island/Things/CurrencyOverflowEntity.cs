using MergeItem;

namespace Vantry.Game;

/// <summary>Gold or wood that the player had no room for. It can be used when there is room again.</summary>
public sealed class CurrencyOverflowEntity : MergeItemEntity
{
    private const int c_FontSize = 52;

    // The number stands at the foot of the item's own picture, so that it hides nothing beside it.
    private const float c_NumberScale = 0.6f;
    private static readonly Vector2 s_NumberOffset = new(0, 1.2f);

    private readonly EntityWidget<UINumberEntity> m_UINumber_Overflow = new();

    public override void UpdateInfo(bool isInit)
    {
        base.UpdateInfo(isInit);
        m_UINumber_Overflow.Entity?.UpdateCount(Info.CurrencyOverflowNum);
    }

    // No number is shown, because the item can be used only once.
    public override void JudgeAndShowSelectedUI(bool IsDelayHide) => HideGuide();

    public override void UseItem()
    {
        int currency = (int)ItemDef.OverflowCurrencyType;
        if (UserDataManager.Instance.CurrencyOrPropsCeiling(currency))
        {
            ShowPurseFull(currency);
        }
        else if (EnsureCanUseUp() && MergeItemCtrl?.TryUseUp() == true)
        {
            ItemMgr.SendOptimistic(
                new C_USE_OVERFLOW_CURRENCY
                {
                    ItemId = ItemId,
                    OperationCode = GameEntry.Operation.Store(
                        new OperationResourceParams { ItemStartPos = Node.LocalPosition, UnoccupiedItemSearchAnchor = Ctrl.MetaTile }
                    ),
                }
            );
        }
    }

    public override void SetLoaclPos(Vector3 pos)
    {
        base.SetLoaclPos(pos);
        m_UINumber_Overflow.Entity?.UpdatePos(pos);
    }

    public override void TryUpdateUILayerFollow(bool isTop)
    {
        base.TryUpdateUILayerFollow(isTop);
        m_UINumber_Overflow.Entity?.UpdateLayer(SortingGroup);
    }

    protected override void OnItemInit(ItemEntityData data)
    {
        base.OnItemInit(data);
        m_UINumber_Overflow.Show(
            $"EntityUI/UINumber_{ItemDef.OverflowCurrencyType}",
            id => new UINumberEntityData(id, Node.LocalPosition, s_NumberOffset, SortingGroup.Layer, 9)
            {
                Number = Info.CurrencyOverflowNum,
                FontSize = c_FontSize,
                ScaleFactor = c_NumberScale,
            }
        );
    }

    protected override void OnHide(bool isShutdown, object? userData)
    {
        m_UINumber_Overflow.Hide(isShutdown);
        base.OnHide(isShutdown, userData);
    }
}
