namespace Vantry.Game;

/// <summary>The piggy bank: what it has saved, when it can be opened, and the price.</summary>
public sealed class PiggyBankForm : UGuiForm
{
    private const float c_Height = 470;
    private const float c_BarWidth = 640;

    private ScenePage m_Page = null!;
    private UINode m_Pig = null!;
    private UINode m_TitleDesc = null!;
    private UINode LoadImg = null!;
    private Text m_ProgressTxt = null!;
    private Text BuyTips = null!;
    private WorthTag m_Rebate = null!;
    private PackTime PiggyTime = null!;
    private TextButton PuchaseBtn = null!;
    private string m_Animation = "";

    private static PiggyBankManager Bank => PiggyBankManager.Instance;

    protected override UINode Build()
    {
        m_Page = new ScenePage(" ", Scenery.Parlour with { HorizonHeight = 340 }, c_Height) { Close = Close };
        m_Page.Scene.With(
            new Rays(Theme.Lamp).FromTopLeft(55, 170, 640),
            Ui.Plinth(440, 4).CenteredAt(375, 768),
            new UINode("Pig").As(out m_Pig).FromTopLeft(75, 296, 600, 462),
            new UINode("Words").As(out m_TitleDesc).FromTopLeft(180, 140, 390, 104)
        );
        m_Page.Add(new PackTime().As(out PiggyTime).FromTopLeft(20, 104));
        m_Page.Overlay.Add(new WorthTag().As(out m_Rebate).FromTopLeft(40, 770));
        m_Page.Sheet.With(
            Ui.Text("", Role.Heading, 0.5f).As(out m_ProgressTxt).FromTopLeft(40, 34, 670, 40),
            new UINode("Load").As(out LoadImg).FromTopLeft(54, 104, c_BarWidth, 90),
            Ui.Text("", Role.Soft, 0.5f).As(out BuyTips).FromTopLeft(40, 236, 670, 34)
        );
        m_Page.SetButtons(Ui.Button("", Theme.Buy, FuncPuchaseBtn).As(out PuchaseBtn));
        return m_Page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_Animation = "";
        UpdateData();
        Follow<PiggyUpdatePiggyEventArgs>(UpdateData);
        Follow<GameTimerTickingEventArgs>(
            () =>
            {
                TipsForm.ShowMessage(Texts.Get("UI/PiggyBankPack/Tips2"));
                Close();
            },
            static _ => Bank.m_CurrentPiggy_Bank is { } bank && !TimeUtility.JudgeTime(bank.EndAt)
        );
    }

    private void UpdateData()
    {
        if (Bank.Pack is not { } pack || Bank.m_CurrentPiggy_Bank is not { } bank)
        {
            Close();
            return;
        }

        Bank.SetSeen();
        var product = GameEntry.ConfigTable.Tables.DTProduct[pack.ID];
        m_Page.Sign.SetTitle(Texts.Get(product.KeyName));
        m_TitleDesc.DestroyChildren();
        m_TitleDesc.Add(Ui.SpeechBubble(Texts.Get(pack.Desc), 390, 104, 2));
        BuyTips.Value = Texts.Get("UI/PiggyBankPack/Tips", pack.BaseReward);
        m_ProgressTxt.Value = Texts.Get("Pack/Pig/Saved", bank.Points);
        PiggyTime.End = bank.EndAt;
        m_Rebate.Worth = pack.Subtitles;
        string coin = UIExtension.GetUIEntityAssetName(pack.RewardCurrency);
        float fill = bank.Points <= pack.BaseReward ? (float)bank.Points / pack.BaseReward * 0.5f : (float)bank.Points / pack.FinalReward;
        LoadImg.DestroyChildren();
        var savings = LoadImg.Add(
            new GiftBar(
                c_BarWidth,
                fill <= 0.01f ? 0 : fill,
                (0.5f, coin, $"{pack.BaseReward}", bank.Points >= pack.BaseReward),
                (1, coin, $"{pack.FinalReward}", bank.Points >= pack.FinalReward)
            ).Stretched()
        );
        foreach (var gift in savings.Children.OfType<RoundButton>())
        {
            gift.Clicked += () => GameEntry.UI.OpenItemAccessForm(pack.RewardCurrency);
        }

        PuchaseBtn.Label = product.Count < 1 ? Texts.Get("Common/Free") : Texts.Get("Common/YuanCount", product.Count);
        PuchaseBtn.Color = bank.Points >= pack.BaseReward ? Theme.Buy : Theme.Off;
        Play(bank.Points >= pack.FinalReward ? "Full" : "Idle");
    }

    private void Play(string animation)
    {
        if (m_Animation != animation)
        {
            m_Animation = animation;
            m_Pig.DestroyChildren();
            m_Pig.Add(PackParts.Play(PackFigures.PiggyBank, animation, animation).Stretched());
        }
    }

    private void FuncPuchaseBtn()
    {
        if (Bank.Pack is not { } pack || Bank.m_CurrentPiggy_Bank is not { } bank)
        {
            return;
        }

        if (bank.Points < pack.BaseReward)
        {
            TipsForm.ShowMessage(Texts.Get("UI/PiggyBankPack/Tips1", pack.BaseReward));
        }
        else
        {
            Bank.ACTIVITY_PIGGY_BANK_BUY_PRODUCT(pack.ID, bank.ActivityId);
        }
    }
}
