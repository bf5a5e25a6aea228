namespace Vantry.Game;

/// <summary>A tile for anything with a configuration id: its picture in a frame, its number, its name, and marks.</summary>
public sealed class CommonEntityUIItem : UISubViewLogic
{
    private const string c_Lock = "Common/qrhd_ts_lock";
    private const string c_PerfectFood = "Common/jy_cp_wmgl_icon";

    private readonly Button m_Button;
    private readonly TileFrame m_ImgBg;
    private readonly UINode m_TransfUIParent;
    private readonly UINode m_BGUIEffectParent;
    private readonly UINode m_GotObj;
    private readonly UINode m_RedDotObj;
    private readonly Text m_TxtNum;
    private readonly Text m_TxtName;
    private readonly Text m_QuestionMarkObj;
    private readonly Image m_TopRightIcon;
    private int m_BgIndex;
    private int m_CanReceiveBGUIEffectId;
    private bool delayStopAnima;

    public CommonEntityUIItem()
    {
        m_BGUIEffectParent = Add(new UINode("BGUIEffectParent").AtAnchor(0.5f, 0.5f));
        m_Button = Add(new Button("BtnItem").Stretched());
        m_ImgBg = m_Button.Add(new TileFrame().Stretched());
        m_TransfUIParent = m_Button.Add(new UINode("UIEntityAnchoring"));
        m_TransfUIParent.AnchorMin = new Vector2(0.1f, 0.09f);
        m_TransfUIParent.AnchorMax = new Vector2(0.9f, 0.9f);
        m_QuestionMarkObj = m_Button.Add(new Text("?").AtAnchor(0.5f, 0.5f));
        m_QuestionMarkObj.Style = new TextStyle(60, Theme.InkPale) { Outline = SKColors.White, Align = 0.5f };
        m_TxtNum = m_Button.Add(new Text().Named("TxtNum"));
        m_TxtName = m_Button.Add(new Text().Named("TxtName"));
        m_GotObj = m_Button.Add(
            new Surface("Check", Surfaces.Check) { Variant = 1 }
                .Sized(52, 52)
                .AtAnchor(0.5f, 0.5f)
        );
        m_TopRightIcon = m_Button.Add(new Image().Named("TopRightIcon").AtAnchor(1, 1, 4, 4));
        m_RedDotObj = m_Button.Add(new RedDot().AtAnchor(1, 1, 6, 6));
    }

    /// <summary>The picture; null while it is loading.</summary>
    public UIEntityItem? m_EntityUIItem { get; private set; }
    public CommonEntityUIItemParams Params { get; private set; } = new();

    protected internal override void OnOpen(object? userData)
    {
        var param = (CommonEntityUIItemParams)userData!;
        Params = param;
        AttachToParent(param.Parent);
        AnchorMin = param.AnchorMin;
        AnchorMax = param.AnchorMax;
        AnchoredPosition = param.AnchoredPosition;
        Alpha = 1;
        SizeDelta = Preferred = param.ItemTransfDeltaSize;
        m_TransfUIParent.SizeDelta = param.V_offestMax - param.V_offestMinx;
        m_TransfUIParent.AnchoredPosition = (param.V_offestMax + param.V_offestMinx) / 2;
        var tables = GameEntry.ConfigTable.Tables;
        m_BgIndex = param.ConfigId > 0 ? (int)tables.GetItemQuality(param.ConfigId) : -1;
        SetTopRightIconShow(false);
        SetPerfectFoodIconActive(
            tables.GetConfigIdType(param.ConfigId) == ConfigIdType.HomeItemId
                && tables.DTHomeItemDef.GetOrDefault(param.ConfigId) is { HomeItemType: HomeItemType.PerfectFood }
        );
        m_Button.IsPressTarget = param.IsClickable;
        m_Button.IgnoresDoubleClick = param.IgnoresDoubleClick;
        if (!param.IsQuestionMark)
        {
            ShowUI(param);
        }

        RefreshNameTxt();
        RefreshNumTxt();
        ShowBg(param);
        ShowQualityEffect(param);
        SetRedNotActive(param.isShowRedDot);
        SetGotObjActive(param.IsGot);
        SetQuestionMarkObjActive(param.IsQuestionMark);
        param.OnOpen?.Invoke(this);
    }

    protected internal override void OnClose(bool isShutdown, object? userData)
    {
        CloseCanReceiveBg();
        m_EntityUIItem = null;
        delayStopAnima = false;
        Params = new CommonEntityUIItemParams();
    }

    /// <summary>Changes the number, but not whether it is visible.</summary>
    public void SetNum(int num) => m_TxtNum.Value = GameUtility.ConversionUnitOfQuantity(num, 4);

    public void SetName(string name) => m_TxtName.Value = name;

    public void HideNumTxt() => m_TxtNum.ActiveSelf = false;

    public void HideNameTxt() => m_TxtName.ActiveSelf = false;

    /// <summary>Shows the number as the parameters of the tile say.</summary>
    public void RefreshNumTxt()
    {
        var param = Params;
        m_TxtNum.ActiveSelf = param.EntityNum > 0 || param.NeedShowWhenZero;
        m_TxtNum.Value = GameResourceMgr.GetResourceNumText(param.ConfigId, param.EntityNum);
        m_TxtNum.Style = StyleOf(
            param.TxtEntityNumFontSize,
            param.TxtEntityNumColor,
            param.EntityNumTextAnchor,
            param.IsShowTxtEntityNumOutline ? param.TxtEntityNumOutlineColor : default,
            param.TxtEntityNumOutlineWidth
        );
        PlaceText(m_TxtNum, param.EntityNumTextAnchor, param.TxtEntityNumOffsetMin, param.TxtEntityNumOffestMax);
    }

    /// <summary>Shows the name as the parameters of the tile say.</summary>
    public void RefreshNameTxt()
    {
        var param = Params;
        m_TxtName.Value = param.EntityName != "" ? param.EntityName : GameEntry.ConfigTable.Tables.GetItemName(param.ConfigId);
        m_TxtName.ActiveSelf = param.IsShowEntityName;
        m_TxtName.Style = StyleOf(
            param.TxtEntityNameFontSize,
            param.TxtEntityNameColor,
            param.EntityNameTextAnchor,
            param.IsShowTxtEntityNameOutline ? param.TxtEntityNameOutlineColor : default,
            param.TxtEntityNameOutlineWidth
        );
        PlaceText(m_TxtName, param.EntityNameTextAnchor, param.TxtEntityNameOffsetMin, param.TxtEntityNameOffestMax);
    }

    public void ShowQualityBg() => ShowFrame(UIExtension.GetQualityFrameSpritePath(m_BgIndex));

    public void ShowNomarlBg() => ShowFrame(UIExtension.GetQualityFrameSpritePath(Params.NormalBgIndex));

    public void ShowHighlightBg() => ShowFrame(UIExtension.GetHighlightFrameSpritePath());

    /// <summary>Replaces the frame by a glow, because the item can be claimed.</summary>
    public void ShowCanReceiveBg()
    {
        m_ImgBg.ActiveSelf = false;
        if (m_CanReceiveBGUIEffectId == 0)
        {
            m_CanReceiveBGUIEffectId = WhileOpen.OpenUIEffect(
                "Effect/SignIn/UIEntityHighlightBgEff",
                new UIEffectItemParam { parent = m_BGUIEffectParent, Scale = Params.ItemTransfDeltaSize.X / 136 }
            );
        }
    }

    /// <summary>Marks the tile as the chosen one, or removes the mark.</summary>
    public void SetChooseObjActive(bool isActive)
    {
        Params.IsShowHighlightBg = isActive;
        Params.IsShowQualityBg = !isActive;
        if (isActive)
        {
            ShowHighlightBg();
        }
        else
        {
            ShowQualityBg();
        }
    }

    public void SetLockObjActive(bool isActive) => SetMark(isActive, c_Lock);

    public void SetPerfectFoodIconActive(bool isActive) => SetMark(isActive, c_PerfectFood);

    public void SetTopRightIconShow(bool isShow, string iconPath = "")
    {
        if (isShow)
        {
            m_TopRightIcon.Sprite = Sprites.Get(iconPath);
            m_TopRightIcon.SizeDelta = m_TopRightIcon.Measure(0);
        }

        m_TopRightIcon.ActiveSelf = isShow;
    }

    public void SetRedNotActive(bool isActive) => m_RedDotObj.ActiveSelf = isActive;

    public void SetGotObjActive(bool isActive) => m_GotObj.ActiveSelf = isActive;

    public void SetQuestionMarkObjActive(bool isActive)
    {
        float scale = MathF.Min(Params.ItemTransfDeltaSize.X, Params.ItemTransfDeltaSize.Y) / 100;
        m_QuestionMarkObj.LocalScale = new Vector3(scale, scale, 1);
        m_QuestionMarkObj.ActiveSelf = isActive;
    }

    /// <summary>Stops the picture's animation, even if it is still loading.</summary>
    public void StopAnima()
    {
        delayStopAnima = m_EntityUIItem == null;
        m_EntityUIItem?.StopAnima();
    }

    private static TextStyle StyleOf(int size, SKColor color, Vector2 anchor, SKColor outline, float width) =>
        new(size, color)
        {
            Align = anchor.X,
            Outline = outline,
            OutlineWidth = width,
        };

    // Places a text of one line at the top, in the middle or at the bottom of the tile. The offsets change its edges.
    private static void PlaceText(Text text, Vector2 anchor, Vector2 offsetMin, Vector2 offsetMax)
    {
        text.AnchorMin = new Vector2(0, anchor.Y);
        text.AnchorMax = new Vector2(1, anchor.Y);
        text.Pivot = new Vector2(0.5f, anchor.Y);
        text.SizeDelta = new Vector2(offsetMax.X - offsetMin.X, text.FontSize * text.Style.LineSpacing);
        text.AnchoredPosition = new Vector2((offsetMin.X + offsetMax.X) / 2, float.Lerp(offsetMin.Y, offsetMax.Y, anchor.Y));
    }

    private void ShowUI(CommonEntityUIItemParams param)
    {
        if (param.ConfigId == 0)
        {
            return;
        }

        var entity = new UIEntityItemParam
        {
            parent = m_TransfUIParent,
            Num = param.EntityNum,
            IsNotPlayAnim = param.IsNotPlayAnim,
            OnClickEntityFunc = param.OnClick,
            Button_ClickUIEntity = param.IsClickable ? m_Button : null,
            OnOpen = item =>
            {
                m_EntityUIItem = item;
                if (delayStopAnima)
                {
                    StopAnima();
                }

                param.OnUIEntityItemOpen?.Invoke(item);
            },
        };
        WhileOpen.OpenUIEntity(param.ConfigId, entity);
    }

    private void ShowBg(CommonEntityUIItemParams param)
    {
        if (param.IsNotShowBg)
        {
            m_ImgBg.ActiveSelf = false;
        }
        else if (param.IsShowCanReceiveBg)
        {
            ShowCanReceiveBg();
        }
        else if (param.IsShowHighlightBg)
        {
            ShowHighlightBg();
        }
        else if (param.IsShowQualityBg)
        {
            ShowQualityBg();
        }
        else
        {
            ShowNomarlBg();
        }
    }

    private void ShowFrame(string sprite)
    {
        m_ImgBg.Sprite = Sprites.Get(sprite);
        m_ImgBg.ActiveSelf = true;
        CloseCanReceiveBg();
    }

    private void CloseCanReceiveBg()
    {
        GameEntry.UIEntity.TryCloseUIEntity(m_CanReceiveBGUIEffectId);
        m_CanReceiveBGUIEffectId = 0;
    }

    private void ShowQualityEffect(CommonEntityUIItemParams param)
    {
        string effect = UIExtension.GetQualityPrefabPath(param.IsShowQualityBg ? m_BgIndex : param.NormalBgIndex);
        if (param.isShowQualityEffect && effect != "")
        {
            WhileOpen.Delay(param.effectDelayShow, () => WhileOpen.OpenUIEffect(effect, new UIEffectItemParam { parent = this }));
        }
    }

    // Both marks have the same place, and the first one stays.
    private void SetMark(bool isActive, string icon)
    {
        if (m_TopRightIcon.ActiveSelf != isActive)
        {
            SetTopRightIconShow(isActive, icon);
        }
    }
}

/// <summary>The frame of a tile, for any size. Its lower edge is drawn outside the node.</summary>
public sealed class TileFrame() : UINode("ImgBg")
{
    private const float c_Width = 136;
    private const float c_Height = 133;
    private const float c_Middle = 68;

    public Sprite? Sprite { get; set; }

    protected override void OnDraw(SKCanvas canvas, float alpha)
    {
        if (Sprite is { Bounds: var bounds } sprite)
        {
            var rect = Rect;
            float x = rect.Width / c_Width;
            float y = rect.Height / c_Height;
            var place = SKRect.Create((bounds.Left + c_Middle) * x, (bounds.Top + c_Middle) * y, bounds.Width * x, bounds.Height * y);
            place.Offset(rect.Left, rect.Top);
            sprite.Draw(canvas, place, Pen.Faded(alpha));
        }
    }
}
