namespace Vantry.Game;

/// <summary>
/// Introduces an elf that the player has met for the first time, and has a gift for showing it to friends. One that is known already, from a lower level or
/// from the merge that has just brought it, does so on a card beside the play.
/// </summary>
public sealed class DiscoverNewElfForm : UGuiForm
{
    private const int c_ShareLevel = 2;
    private const float c_BelowPurses = -136, c_Seen = 0.3f, c_Read = 3.5f;

    private UINode m_ObjMain = null!, m_IconParent = null!, m_ImageQuality = null!, m_Share = null!, m_ShareItemImg = null!;
    private UINode m_Card = null!, m_CardIcon = null!, m_CardShare = null!, m_CardGift = null!, m_BtnShare = null!;
    private Text m_TxtName = null!, m_TxtDesc = null!, m_ShareText = null!, m_CardName = null!, m_CardDesc = null!;
    private DRElfConfig? m_currentElfConfig;

    public override bool IsAside => m_Card.ActiveSelf;

    protected override UINode Build()
    {
        var place = new Place(Texts.Say("新精灵！"), Scenery.Garden, 440) { Least = 300 };
        place.CloseButton.ActiveSelf = false;
        place.Stage.With(new Rays(Theme.Lamp.Light(0.2f)).Put(-325, -160, 1400), new UINode("Elf").As(out m_IconParent).Over(), new Button("BtnNext").OnClicked(Close).Over());
        place.Float.Add(new UINode("Quality").As(out m_ImageQuality).Put(57, 185, 130, 130));
        place.Lay(Ui.Column(Ui.Text("", Role.Heading, 0.5f).As(out m_TxtName), Ui.Paragraph("", Role.Soft, 0.5f).As(out m_TxtDesc),
            new UINode().Named("Share").As(out m_Share).Sized(0, 96).With(
                Ui.Button(Texts.Say("给朋友看看"), Theme.Calm, OnBtnShare, "MainUI/Function/Friends").Named("BtnShare").As(out m_BtnShare),
                new UINode("Gift").As(out m_ShareItemImg).Put(425, 38, 160, 48), Ui.Text("", Role.Tiny, 0.5f).As(out m_ShareText).Put(0, 0, 690, 26))));
        place.Act(Ui.Button(Texts.Say("欢迎回家"), Theme.Go, Close));
        return Ui.Stack(place.As(out m_ObjMain), Ui.Panel().As(out m_Card).Sized(580, 232).At(0.5f, 1, 0, c_BelowPurses).With(
            new Button("BtnCard") { Sound = 0 }.OnClicked(Close).Over(), new UINode("Icon").As(out m_CardIcon).Put(20, 38, 140, 154),
            Ui.Column(Ui.Text("", Role.Body).As(out m_CardName), Ui.Paragraph("", Role.Note).As(out m_CardDesc)).Put(166, 30, 390, 114),
            new UINode().Named("Share").As(out m_CardShare).Put(166, 152, 390, 52).With(
                Ui.Button(Texts.Say("给朋友看看"), Theme.Calm, OnBtnShare).Named("BtnShare").Put(0, 0, 250, 52), new UINode("Gift").As(out m_CardGift).Put(262, 2, 130, 48)))).Over();
    }

    protected override void OnOpen(object? userData)
    {
        m_currentElfConfig = userData as DRElfConfig;
        m_Card.ActiveSelf = m_currentElfConfig is { } known && (known.Level > 1 || ElfListManager.Instance.Shown.Contains(known.ID));
        m_ObjMain.ActiveSelf = !m_Card.ActiveSelf;
        base.OnOpen(userData);
        if (m_currentElfConfig is not { } elf)
        {
            WhileOpen.Delay(0, Close);
            return;
        }
        (m_TxtName.Value, m_TxtDesc.Value) = ($"{elf.Name} {Texts.Get("Common/Level1", elf.Level)}", elf.Desc);
        (m_CardName.Value, m_CardDesc.Value) = (m_TxtName.Value, m_TxtDesc.Value);
        ShowGift();
        if (IsAside)
        {
            m_CardIcon.Add(new ElfView(elf.Look, ElfBody.Cute, 150).Stand(70, 152));
            WhileOpen.Delay(c_Seen, () => WhileOpen.EachFrame(CloseIfPressedBeside));
            WhileOpen.Run(Leave());
            return;
        }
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
        m_CardIcon.DestroyChildren();
        if (!isShutdown)
        {
            GuideManager.Instance.CheckNewUserGuide_CloseDiscoverNewElfForm();
        }
    }

    private void ShowGift()
    {
        RemoveGift();
        var share = GameEntry.ConfigTable.Tables.DTShare.GetOrDefault(Share.NewElf);
        m_Share.ActiveSelf = m_CardShare.ActiveSelf = share?.ShareReward != null && UserDataManager.Instance.GetLevel() >= c_ShareLevel;
        if (m_Share.ActiveSelf)
        {
            m_ShareText.Value = Texts.Get(share!.RewardTxt);
            m_BtnShare.Put(95, 30, 310, 64);
            (IsAside ? m_CardGift : m_ShareItemImg).Add(Ui.Pill(UIExtension.GetUIEntityAssetName(share.ShareReward!.ID), $"+{share.ShareReward.Num}"));
        }
    }

    private void OnBtnShare() => WhileOpen.OpenUISubView(UISubViewId.ShareView, new ShareParam(this, Share.NewElf, m_currentElfConfig?.ID ?? 0, OnPaid));

    private IEnumerator<Wait> Leave()
    {
        yield return Wait.Seconds(c_Read);
        yield return Wait.Until(() => GetBelow<ShareView>() == null);
        Close();
    }

    // The gift comes on a card at the same place.
    private void OnPaid()
    {
        RemoveGift();
        if (IsAside)
        {
            Close();
        }
    }

    private void RemoveGift()
    {
        m_ShareItemImg.DestroyChildren();
        m_CardGift.DestroyChildren();
        m_ShareText.Value = "";
        m_BtnShare.Put(190, 30, 310, 64);
    }
}
