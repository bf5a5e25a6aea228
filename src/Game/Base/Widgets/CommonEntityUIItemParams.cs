namespace Vantry.Game;

/// <summary>The look of a tile. Anchors and alignments are relative to its size: (0, 0) is the lower left corner.</summary>
public sealed class CommonEntityUIItemParams
{
    private static readonly SKColor s_Cream = new(255, 249, 225);
    private static readonly SKColor s_Brown = new(135, 102, 88);

    /// <summary>A number for the caller's own use.</summary>
    public int Index;
    public int ConfigId;
    public UINode Parent = null!;
    public UIEnumType UIEnumType;

    public int EntityNum;
    public bool NeedShowWhenZero;
    public Vector2 EntityNumTextAnchor = new(1, 0);
    public int TxtEntityNumFontSize = 20;
    public SKColor TxtEntityNumColor = s_Cream;
    public SKColor TxtEntityNumOutlineColor = s_Brown;
    public bool IsShowTxtEntityNumOutline = true;
    public float TxtEntityNumOutlineWidth = 3;
    public Vector2 TxtEntityNumOffestMax = new(-10, 0);
    public Vector2 TxtEntityNumOffsetMin = new(10, 10);

    public bool IsShowEntityName;

    /// <summary>Replaces the usual name.</summary>
    public string EntityName = "";
    public Vector2 EntityNameTextAnchor = new(0.5f, 0);
    public int TxtEntityNameFontSize = 20;
    public SKColor TxtEntityNameColor = s_Cream;
    public SKColor TxtEntityNameOutlineColor = s_Brown;
    public bool IsShowTxtEntityNameOutline = true;
    public float TxtEntityNameOutlineWidth = 3;
    public Vector2 TxtEntityNameOffestMax;
    public Vector2 TxtEntityNameOffsetMin = new(0, -7);

    public Vector2 ItemTransfDeltaSize = new(136, 133);
    public Vector2 AnchorMin = new(0.5f);
    public Vector2 AnchorMax = new(0.5f);
    public Vector2 AnchoredPosition;

    /// <summary>Offsets for the edges of the picture's area.</summary>
    public Vector2 V_offestMax;
    public Vector2 V_offestMinx;

    public bool IsNotShowBg;
    public bool IsShowHighlightBg;
    public bool IsShowCanReceiveBg;
    public bool IsShowQualityBg;

    /// <summary>The quality whose frame is used if the item's own quality isn't shown.</summary>
    public int NormalBgIndex = -1;

    /// <summary>Whether a tap opens the description of the item, or calls the callback if there is one.</summary>
    public bool IsClickable;

    /// <summary>Whether a double click counts as one click, because another item may take the place of the first.</summary>
    public bool IgnoresDoubleClick;
    public Action<UIEntityItem>? OnClick;
    public Action<UIEntityItem>? OnUIEntityItemOpen;
    public Action<CommonEntityUIItem>? OnOpen;

    public bool isShowQualityEffect;
    public float effectDelayShow;
    public bool IsNotPlayAnim;
    public bool IsGot;
    public bool IsQuestionMark;
    public bool isShowRedDot;
}
