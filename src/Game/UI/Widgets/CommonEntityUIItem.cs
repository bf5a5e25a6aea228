/*
 * Shows one thing as a tile, set up wholly by the CommonEntityUIItemParams passed to OnOpen.
 * OnOpen places the tile, sets frame and marks, and opens the thing's picture as an entity of its
 * own inside it. That entity reports back through a callback and is kept in m_EntityUIItem, to
 * which presses on the frame are passed on. SetNum, SetGotObjActive and SetRedNotActive change an
 * open tile without opening it again.
 */
namespace Vantry.Game;

/// <summary>How a thing's tile looks.</summary>
public sealed class CommonEntityUIItemParams
{
    public int ConfigId;
    public UINode Parent = null!;
    public int EntityNum;
    public bool NeedShowWhenZero;
    public int TxtEntityNumFontSize = 24;
    public bool IsShowEntityName;
    public string EntityName = "";
    public Vector2 ItemTransfDeltaSize = new(136, 133);
    public Vector2 AnchorMin = new(0.5f), AnchorMax = new(0.5f), AnchoredPosition;
    public bool IsNotShowBg, IsShowQualityBg;
    public bool IsClickable;
    public Action<UIEntityItem>? OnClick;
    public Action<CommonEntityUIItem>? OnOpen;
    public bool isShowQualityEffect;
    /// <summary>
    /// Read only when isShowQualityEffect is set.
    /// </summary>
    public float effectDelayShow;
    public bool IsNotPlayAnim;
    public bool IsGot, IsQuestionMark, isShowRedDot;
}

/// <summary>One thing of any kind as a tile: its picture in a frame of its quality, how many, and marks.</summary>
public sealed class CommonEntityUIItem : UISubViewLogic
{
    /// <summary>
    /// Indexed by the quality's number and put at the end of the effect's path. 0 and 1 have no
    /// effect, 2 is Purple, 3 Orange and 4 Red; a further quality needs its entry here.
    /// </summary>
    private static readonly string[] s_Effects = ["", "", "Purple", "Orange", "Red"];

    private readonly Slot m_Frame;
    private readonly UINode m_TransfUIParent;
    private readonly Text m_TxtNum, m_TxtName;
    private readonly RedDot m_RedDot;
    private readonly UINode m_GotObj;
    /// <summary>
    /// Null until the entity's OnOpen has run and again after closing; presses do nothing
    /// meanwhile.
    /// </summary>
    private UIEntityItem? m_EntityUIItem;
    private CommonEntityUIItemParams m_Params = new();

    public CommonEntityUIItem()
    {
        m_Frame = Add(new Slot().Over());
        m_TransfUIParent = Add(new UINode("UIEntityAnchoring").Over(14, 14, 14, 12));
        m_TxtNum = Add(Ui.Text("", Role.Label, 1).Over(8, 6, 10, 70));
        m_TxtName = Add(new Text { Style = Ui.StyleOf(Role.Label) with { Align = 0.5f, Size = Theme.Tiny } }.At(0.5f, 0, 0, -32).Sized(160, 28));
        m_GotObj = Add(new Surface("Check", Surfaces.Check) { Variant = 1 }.Sized(52, 52).At(0.5f, 0.5f));
        m_RedDot = Add(new RedDot().At(1, 1, 6, 6));
        m_Frame.Clicked += OnClicked;
    }

    public CommonEntityUIItemParams Params => m_Params;

    protected internal override void OnOpen(object? userData)
    {
        m_Params = (CommonEntityUIItemParams)userData!;
        PlaceIn(m_Params.Parent);
        (AnchorMin, AnchorMax, AnchoredPosition) = (m_Params.AnchorMin, m_Params.AnchorMax, m_Params.AnchoredPosition);
        SizeDelta = Preferred = m_Params.ItemTransfDeltaSize;
        var quality = GameEntry.ConfigTable.Tables.GetItemQuality(m_Params.ConfigId);
        // Only the frame falls back to 0 here; the effect below still goes by the real quality.
        m_Frame.Quality = m_Params.IsShowQualityBg ? (int)quality : 0;
        m_Frame.IsUnknown = m_Params.IsQuestionMark;
        m_Frame.Alpha = m_Params.IsNotShowBg ? 0 : 1;
        m_Frame.IsTarget = m_Params.IsClickable;
        m_GotObj.ActiveSelf = m_Params.IsGot;
        m_RedDot.ActiveSelf = m_Params.isShowRedDot;
        // A question mark or an id of 0 opens no entity. Such a tile ignores presses even if
        // OnClick is given, because OnClick is only reached through the entity.
        if (!m_Params.IsQuestionMark && m_Params.ConfigId != 0)
        {
            WhileOpen.OpenUIEntity(m_Params.ConfigId, new UIEntityItemParam
            {
                configID = m_Params.ConfigId, parent = m_TransfUIParent, Num = m_Params.EntityNum, IsNotPlayAnim = m_Params.IsNotPlayAnim,
                OnClickEntityFunc = m_Params.OnClick, OnOpen = item => m_EntityUIItem = item
            });
        }
        SetNum(m_Params.EntityNum);
        // A name given by the caller wins over the one in the tables.
        string name = m_Params.EntityName != "" ? m_Params.EntityName : GameEntry.ConfigTable.Tables.GetItemName(m_Params.ConfigId);
        m_TxtName.Value = name;
        m_TxtName.ActiveSelf = m_Params.IsShowEntityName;
        // Quality 3 passes with "Orange"; 0 and 1 yield "" and stop here. The array is only
        // indexed when the effect is wanted.
        if (m_Params.isShowQualityEffect && s_Effects[(int)quality] is var effect and not "")
        {
            WhileOpen.Delay(m_Params.effectDelayShow, () => WhileOpen.OpenUIEffect($"Effect/Common/UICongratListEff{effect}", new UIEffectItemParam { parent = this }));
        }
        m_Params.OnOpen?.Invoke(this);
    }

    /// <summary>
    /// Otherwise a tile opened again without an entity would pass its presses to the earlier one.
    /// </summary>
    protected internal override void OnClose(bool isShutdown, object? userData) => m_EntityUIItem = null;

    /// <summary>
    /// Takes font size and id from the current params. A number of 0 or less is hidden unless
    /// NeedShowWhenZero is set.
    /// </summary>
    public void SetNum(int num)
    {
        m_TxtNum.TypeSize = m_Params.TxtEntityNumFontSize;
        m_TxtNum.Value = GameResourceMgr.GetResourceNumText(m_Params.ConfigId, num);
        m_TxtNum.ActiveSelf = num > 0 || m_Params.NeedShowWhenZero;
    }

    public void SetGotObjActive(bool isActive) => m_GotObj.ActiveSelf = isActive;
    /// <summary>
    /// True shows the dot and false hides it, whatever the name suggests.
    /// </summary>
    public void SetRedNotActive(bool isActive) => m_RedDot.ActiveSelf = isActive;

    private void OnClicked() => m_EntityUIItem?.ClickEntity();
}
