namespace Vantry.Game;

/// <param name="Title">The title of the window; null for none.</param>
public sealed record CommonRewardPreviewShowFormParam(
    List<CommonRewardInfo> CommonRewardInfoList,
    string? Title = null,
    string? Desc = null
)
{
    public bool IsHaveTitle => Title != null;
    public bool IsHaveDesc => Desc != null;
}

/// <summary>Shows possible rewards.</summary>
public sealed class CommonRewardPreviewShowForm : UGuiForm
{
    private const int c_Columns = 4;

    private Window m_Window = null!;
    private Text m_TxtDesc = null!;
    private GridBox m_ObjReward = null!;

    protected override UINode Build()
    {
        m_ObjReward = Ui.Grid(121, 118);
        m_ObjReward.Columns = c_Columns;
        m_ObjReward.MainAlign = Align.Center;
        m_Window = Ui.Window(
                "",
                620,
                480,
                Ui.Column(Ui.Paragraph("", Role.Note, 0.5f).As(out m_TxtDesc), Ui.Scroll(m_ObjReward).Flexible()),
                Close
            )
            .FitHeight(230, 650);
        return AnimatePanel(m_Window.AddBehind(Ui.Chest(RewardState.Claimable, Theme.Quality[3], 240), 0, 156).AtAnchor(0.5f, 0.5f));
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        var param = (CommonRewardPreviewShowFormParam)userData!;
        m_Window.Title = param.Title ?? "";
        m_TxtDesc.Value = param.Desc ?? "";
        m_TxtDesc.ActiveSelf = param.IsHaveDesc;
        m_ObjReward.DestroyChildren();
        foreach (var reward in param.CommonRewardInfoList)
        {
            WhileOpen.OpenUISubView(
                UISubViewId.CommonEntityUIItem,
                new CommonEntityUIItemParams
                {
                    ConfigId = reward.configId,
                    EntityNum = reward.Count,
                    Parent = m_ObjReward.Add(new UINode("Item", 121, 118)),
                    IsClickable = true,
                    IsShowQualityBg = true,
                    ItemTransfDeltaSize = new Vector2(121, 118),
                }
            );
        }
    }
}
