namespace Vantry.Game;

/// <summary>Lists the prizes for the places of a ranking.</summary>
public sealed class RankRewardForm : UGuiForm
{
    private const float c_Row = 148;

    private LinearBox m_Bands = null!;
    private Text m_TxtSelf = null!;

    protected override UINode Build() =>
        PopUp(Ui.Window(Texts.Say("奖品"), 680, 900, Ui.Column(Ui.Text("", Role.Heading, 0.5f).As(out m_TxtSelf).Sized(0, 44), Ui.Scroll(Ui.Column().As(out m_Bands)).Growing()), Close)
        .Behind(new ElfView("1500", ElfBody.Idle, 270), -206, 176).At(0.5f, 0.5f));

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        var param = (RankRewardFormParam)userData!;
        m_TxtSelf.Value = param.SelfRanking > 0 ? Texts.Say("我的排名：{0}", param.SelfRanking) : Texts.Say("未上榜");
        m_Bands.DestroyChildren();
        foreach (var band in param.RankRewardInfos)
        {
            var row = Ui.CardRow(c_Row, Ui.Column(Ui.Text(TitleOf(band), Role.Heading), Ui.Text(band.NeedPoint > 0 ? $"≥ {band.NeedPoint}" : "", Role.Soft).Hidden(band.NeedPoint == 0)).Growing());
            foreach (var gift in band.DRRewardGroup is { } group ? RewardInfoManager.GetRewardInfoByRewardGroupId(group.ID) : [])
            {
                row.GetBelow<LinearBox>()!.Add(UIExtension.Gift(gift, 100));
            }

            m_Bands.Add(row);
        }
    }

    private static string TitleOf(RankRewardInfo band) => band.Last == 0 ? Texts.Say("{0}及以后", band.First)
        : band.First == band.Last ? Texts.Say("第{0}名", band.First) : Texts.Say("第{0}-{1}名", band.First, band.Last);
}
