namespace Vantry.Game;

/// <summary>Introduces an elf that the player has met for the first time, and has a gift for showing it to friends.</summary>
public sealed class DiscoverNewElfForm : UGuiForm
{
    private const int m_ShareNum = 10203, c_ShareLevel = 2;

    private UINode m_IconParent = null!, m_ImageQuality = null!, m_Share = null!, m_ShareItemImg = null!;
    private Text m_TxtName = null!, m_TxtDesc = null!, m_ShareText = null!;
    private DRElfConfig? m_currentElfConfig;

    protected override UINode Build()
    {
        var place = new Place(Texts.Say("新精灵！"), Scenery.Garden, 440) { Least = 300 };
        place.CloseButton.ActiveSelf = false;
        place.Stage.With(new Rays(Theme.Lamp.Light(0.2f)).Put(-325, -160, 1400), new UINode("Elf").As(out m_IconParent).Over(), new Button("BtnNext").OnClicked(Close).Over());
        place.Float.Add(new UINode("Quality").As(out m_ImageQuality).Put(57, 185, 130, 130));
        place.Lay(Ui.Column(Ui.Text("", Role.Heading, 0.5f).As(out m_TxtName), Ui.Paragraph("", Role.Soft, 0.5f).As(out m_TxtDesc),
            new UINode("Share").As(out m_Share).Sized(0, 96).With(
                Ui.Button(Texts.Say("给朋友看看"), Theme.Calm, OnBtnShare, "MainUI/Function/Friends").Named("BtnShare").Put(95, 30, 310, 64),
                new UINode("Gift").As(out m_ShareItemImg).Put(425, 38, 160, 48), Ui.Text("", Role.Tiny, 0.5f).As(out m_ShareText).Put(0, 0, 690, 26))));
        place.Act(Ui.Button(Texts.Say("欢迎回家"), Theme.Go, Close));
        return place;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_currentElfConfig = userData as DRElfConfig;
        if (m_currentElfConfig is not { } elf)
        {
            WhileOpen.Delay(0, Close);
            return;
        }
        (m_TxtName.Value, m_TxtDesc.Value) = ($"{elf.Name} {Texts.Get("Common/Level1", elf.Level)}", elf.Desc);
        ShowGift();
        m_ImageQuality.Add(Ui.Picture(UIExtension.GetQualitypjSpritePath((int)elf.Quality), 130).At(0.5f, 0.5f));
        var hero = m_IconParent.Add(Ui.Hero(new ElfView(elf.Look, ElfBody.Cute, 600), (int)elf.Quality, 460).Stand(375, 842));
        hero.LocalScale = Vector3.Zero;
        hero.ScaleTo(1, 0.5f).SetEase(Eases.OutBack);
        Effects.PlayInForm("MergeJuElfEff", m_IconParent.Add(new UINode("Effect", 1, 1).Mid(375, 560)));
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        base.OnClose(isShutdown, userData);
        m_IconParent.DestroyChildren();
        m_ImageQuality.DestroyChildren();
        if (!isShutdown)
        {
            GuideManager.Instance.CheckNewUserGuide_CloseDiscoverNewElfForm();
        }
    }

    private void ShowGift()
    {
        m_ShareItemImg.DestroyChildren();
        var share = GameEntry.ConfigTable.Tables.DTShare.GetOrDefault(m_ShareNum);
        m_Share.ActiveSelf = share?.ShareReward != null && UserDataManager.Instance.GetLevel() >= c_ShareLevel;
        if (m_Share.ActiveSelf)
        {
            m_ShareText.Value = Texts.Get(share!.RewardTxt);
            m_ShareItemImg.Add(Ui.Pill(UIExtension.GetUIEntityAssetName(share.ShareReward!.ID), $"+{share.ShareReward.Num}"));
        }
    }

    private void OnBtnShare() => WhileOpen.OpenUISubView(UISubViewId.ShareView, new ShareParam(this, m_ShareNum, m_currentElfConfig?.ID ?? 0, OnPaid));

    private void OnPaid()
    {
        m_ShareItemImg.DestroyChildren();
        m_ShareText.Value = "";
    }
}
