namespace Vantry.Game;

/// <summary>The form of the money tree, where the player shakes the tree to collect its coins.</summary>
public sealed class YaoQianShuForm : BuildForm
{
    private const float c_Height = 340;

    private YaoQianShuBuildItemCtrl m_YaoQianShuCtrl = null!;
    private Text m_TxtOutput = null!;
    private Text m_TxtStorageLimit = null!;
    private Bar m_ImgProgress = null!;
    private TextButton m_BtnYaoQian = null!;

    protected override UINode Build()
    {
        CreatePage(c_Height, Theme.Buy);
        Page.SetContent(
            Ui.Column(
                Ui.Row(
                        Fact("Attribute/Copper", Ui.Text("", Role.Heading).As(out m_TxtOutput), "Attribute/Tree"),
                        Fact("Attribute/Trunk", Ui.Text("", Role.Heading).As(out m_TxtStorageLimit), "Attribute/Trunk")
                    )
                    .Sized(0, 88),
                new Bar(Theme.Buy).As(out m_ImgProgress).Sized(0, 40)
            )
        );
        Page.SetButtons(
            Ui.Button(Texts.Get("UI/YaoQianShu/Shake"), Theme.Go, OnBtnYaoQian, CurrencyType.CopperCoin.Picture)
                .Costless()
                .As(out m_BtnYaoQian)
        );
        return Page;
    }

    protected override void OnOpen(object? userData)
    {
        m_YaoQianShuCtrl =
            BuildingMgr.Instance.GetBuild<YaoQianShuBuildItemCtrl>(BuildType.YaoQianShu) ?? (YaoQianShuBuildItemCtrl)userData!;
        base.OnOpen(m_YaoQianShuCtrl);
        Refresh();
        m_YaoQianShuCtrl.UpdateYaoQianShuInfo(Refresh);
    }

    protected override void Tick() => Refresh();

    protected override void OnBuildLevelUpdate()
    {
        base.OnBuildLevelUpdate();
        m_YaoQianShuCtrl.UpdateYaoQianShuInfo(Refresh);
    }

    protected override void OnBuildWorkElfUpdate()
    {
        base.OnBuildWorkElfUpdate();
        Refresh();
    }

    private static Surface Fact(string picture, Text number, string term) =>
        Ui.Card()
            .Sized(0, 88)
            .Flexible()
            .With(
                Ui.Picture(picture, 62).AtAnchor(0, 0.5f, 14),
                number.Stretched(90, 38, 10, 8),
                Ui.Text(Texts.Get(term), Role.Soft).Stretched(90, 8, 10, 46)
            );

    private void Refresh()
    {
        if (!Available)
        {
            return;
        }

        var tree = m_YaoQianShuCtrl.YaoQianShuInfo;
        m_TxtOutput.Value = GameUtility.ConversionUnitOfQuantity(tree.Output, 4);
        m_TxtStorageLimit.Value = GameUtility.ConversionUnitOfQuantity(tree.StorageLimit, 4);
        int coins = tree.CurrStorage;
        m_ImgProgress.FillAmount = tree.StorageLimit > 0 ? coins / (float)tree.StorageLimit : 0;
        m_ImgProgress.Caption =
            $"{GameUtility.ConversionUnitOfQuantity(coins, 4)}/{GameUtility.ConversionUnitOfQuantity(tree.StorageLimit, 4)}";
        m_BtnYaoQian.Color = coins > 0 ? Theme.Go : Theme.Off;
    }

    private void OnBtnYaoQian()
    {
        if (m_YaoQianShuCtrl.YaoQianShuInfo.CurrStorage <= 0)
        {
            return;
        }

        var start = m_ImgProgress.ToWorld(Vector2.Zero);
        GameEntry.Sound.PlayUISound(SoundId.CoinTree);
        m_YaoQianShuCtrl.ReceiveAward(coins =>
        {
            if (Available)
            {
                CurrencyOrPropAcquisitionEffectForm.Instance?.PlayIncomeAnim(start, coins);
                Refresh();
            }
        });
    }
}
