namespace Vantry.Game;

/// <summary>The piggy bank: what it has saved, when it can be opened, and the price.</summary>
public sealed class PiggyBankForm : UGuiForm
{
    private const float c_Height = 470;
    private const float c_Bar = 640;

    private Place m_Place = null!;
    private UINode m_Pig = null!;
    private UINode m_TitleDesc = null!;
    private UINode LoadImg = null!;
    private Text m_ProgressTxt = null!;
    private Text BuyTips = null!;
    private WorthTag m_Rebate = null!;
    private PackTime PiggyTime = null!;
    private FaceButton PuchaseBtn = null!;
    private string m_Animation = "";

    private static PiggyBankManager Bank => PiggyBankManager.Instance;

    protected override UINode Build()
    {
        m_Place = new Place(" ", Scenery.Parlour with { Depth = 340 }, c_Height) { Close = Close };
        m_Place.Stage.With(new Rays(Theme.Lamp).Put(55, 170, 640), Ui.Plinth(440, 4).Mid(375, 768), new UINode("Pig").As(out m_Pig).Put(75, 296, 600, 462),
            new UINode("Words").As(out m_TitleDesc).Put(180, 140, 390, 104));
        m_Place.Add(new PackTime().As(out PiggyTime).Put(20, 104));
        m_Place.Float.Add(new WorthTag().As(out m_Rebate).Put(40, 770));
        m_Place.Sheet.With(Ui.Text("", Role.Heading, 0.5f).As(out m_ProgressTxt).Put(40, 34, 670, 40), new UINode("Load").As(out LoadImg).Put(54, 104, c_Bar, 90),
            Ui.Text("", Role.Soft, 0.5f).As(out BuyTips).Put(40, 236, 670, 34));
        m_Place.Act(Ui.Button("", Theme.Buy, FuncPuchaseBtn).As(out PuchaseBtn));
        return m_Place;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_Animation = "";
        UpdateData();
        Follow<PiggyUpdatePiggyEventArgs>(UpdateData);
        Follow<GameTimerTickingEventArgs>(() =>
        {
            TipsForm.ShowMessage(Texts.Get("UI/PiggyBankPack/Tips2"));
            Close();
        }, static _ => Bank.m_CurrentPiggy_Bank is { } bank && !TimeUtility.JudgeTime(bank.EndAt));
    }

    private void UpdateData()
    {
        if (Bank.Pack is not { } pack || Bank.m_CurrentPiggy_Bank is not { } bank)
        {
            Close();
            return;
        }

        Bank.Look();
        var product = GameEntry.ConfigTable.Tables.DTProduct[pack.ID];
        m_Place.Sign.Set(Texts.Get(product.KeyName));
        m_TitleDesc.DestroyChildren();
        m_TitleDesc.Add(Ui.Speech(Texts.Get(pack.Desc), 390, 104, 2));
        BuyTips.Value = Texts.Get("UI/PiggyBankPack/Tips", pack.BaseReward);
        m_ProgressTxt.Value = Texts.Get("Pack/Pig/Saved", bank.Points);
        PiggyTime.End = bank.EndAt;
        m_Rebate.Worth = pack.Subtitles;
        string coin = UIExtension.GetUIEntityAssetName(pack.RewardCurrency);
        float fill = bank.Points <= pack.BaseReward ? (float)bank.Points / pack.BaseReward * 0.5f : (float)bank.Points / pack.FinalReward;
        LoadImg.DestroyChildren();
        LoadImg.Add(new GiftBar(c_Bar, fill <= 0.01f ? 0 : fill, (0.5f, coin, $"{pack.BaseReward}", bank.Points >= pack.BaseReward),
            (1, coin, $"{pack.FinalReward}", bank.Points >= pack.FinalReward)).Over());
        PuchaseBtn.Label = product.Count < 1 ? Texts.Get("Common/Free").Trim() : Texts.Get("Common/YuanCount", product.Count);
        PuchaseBtn.Color = bank.Points >= pack.BaseReward ? Theme.Buy : Theme.Off;
        Play(bank.Points >= pack.FinalReward ? "Full" : "Idle");
    }

    private void Play(string animation)
    {
        if (m_Animation != animation)
        {
            m_Animation = animation;
            m_Pig.DestroyChildren();
            m_Pig.Add(PackParts.Play(PackFigures.PiggyBank, animation, animation).Over());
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
