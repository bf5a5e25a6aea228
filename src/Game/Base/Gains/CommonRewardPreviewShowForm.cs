namespace Vantry.Game;

/// <param name="Title">None: the window has no head.</param>
public sealed record CommonRewardPreviewShowFormParam(
    List<CommonRewardInfo> CommonRewardInfoList, string? Title = null, string? Desc = null)
{
    public bool IsHaveTitle => Title != null;
    public bool IsHaveDesc => Desc != null;
}

/// <summary>What can be won.</summary>
public sealed class CommonRewardPreviewShowForm : UGuiForm
{
    private const int c_Columns = 4;
    private const float c_Row = 130;

    private Window m_Window = null!;
    private Text m_TxtDesc = null!;
    private GridBox m_ObjReward = null!;

    protected override UINode Build() => PopUp((m_Window = Ui.Window("", 620, 480, Ui.Column(
        Ui.Paragraph("", Role.Note, 0.5f).As(out m_TxtDesc), Ui.Scroll(m_ObjReward = Ui.Grid(121, 118)).Growing()), Close)).At(0.5f, 0.5f));

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        var param = (CommonRewardPreviewShowFormParam)userData!;
        m_Window.Title = param.Title ?? "";
        m_TxtDesc.Value = param.Desc ?? "";
        m_TxtDesc.ActiveSelf = param.IsHaveDesc;
        int rows = Math.Clamp((param.CommonRewardInfoList.Count + c_Columns - 1) / c_Columns, 1, 4);
        float desc = param.IsHaveDesc ? m_TxtDesc.Measure(544).Y + 12 : 0;
        m_Window.SizeDelta = m_Window.Preferred = new Vector2(620, 110 + rows * c_Row + desc);
        m_ObjReward.DestroyChildren();
        foreach (var reward in param.CommonRewardInfoList)
        {
            WhileOpen.OpenUISubView(UISubViewId.CommonEntityUIItem, new CommonEntityUIItemParams
            {
                ConfigId = reward.configId, EntityNum = reward.Count, Parent = m_ObjReward.Add(new UINode("Item", 121, 118)),
                IsClickable = true, IsShowQualityBg = true, ItemTransfDeltaSize = new Vector2(121, 118)
            });
        }
    }
}
