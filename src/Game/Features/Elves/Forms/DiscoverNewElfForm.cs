namespace Vantry.Game;

/// <summary>
/// Introduces an elf that the player has met for the first time, and has a gift for showing it to friends. One that is known already, from a lower level or
/// from the draw or merge that has brought it, does so on a card beside the play, together with all others that are new.
/// </summary>
public sealed class DiscoverNewElfForm : UGuiForm
{
    private const int c_ShareLevel = 2;
    private const int c_Named = 8;
    private const float c_BelowPurses = -136;
    private const float c_Seen = 0.3f;
    private const float c_Read = 3.5f;
    private const float c_Decided = 8;
    private const float c_Wide = 580;

    private UINode m_ObjMain = null!;
    private UINode m_IconParent = null!;
    private UINode m_ImageQuality = null!;
    private UINode m_Share = null!;
    private UINode m_ShareItemImg = null!;
    private UINode m_Card = null!;
    private UINode m_CardIcon = null!;
    private UINode m_CardShare = null!;
    private UINode m_CardGift = null!;
    private UINode m_BtnShare = null!;
    private UINode m_BtnCard = null!;
    private Text m_TxtName = null!;
    private Text m_TxtDesc = null!;
    private Text m_ShareText = null!;
    private Text m_CardName = null!;
    private Text m_CardDesc = null!;
    private Text m_CardNames = null!;
    private List<DRElfConfig> m_Elves = [];
    private bool m_IsSeen;
    private int m_ShareView;

    public override bool IsAside => m_Card.ActiveSelf;

    // The page of a house stays open for long, and the card would lie over it.
    private static bool IsAtHouse => GameEntry.UI.GetUIGroup(UIGroupId.Default).CurrentUIForm is UGuiForm { IsOfMap: true };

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
        return Ui.Stack(place.As(out m_ObjMain), Ui.Panel().As(out m_Card).At(0.5f, 1, 0, c_BelowPurses).With(
            new Button { Sound = 0 }.OnClicked(Close).As(out m_BtnCard, "BtnCard").Over().With(new CloseButton().OnClicked(Close).At(1, 1, 14, 14)),
            new UINode("Icon").As(out m_CardIcon).Put(20, 38, 140, 154),
            Ui.Column(Ui.Text("", Role.Body).As(out m_CardName), Ui.Paragraph("", Role.Note).As(out m_CardDesc)).Put(166, 30, 390, 114),
            Ui.Paragraph("", Role.Tiny, 0.5f).As(out m_CardNames).Put(25, 128, 530, 50),
            new UINode().Named("Share").As(out m_CardShare).With(
                Ui.Button(Texts.Say("给朋友看看"), Theme.Calm, OnBtnShare).Named("BtnShare").Put(0, 0, 250, 52), new UINode("Gift").As(out m_CardGift).Put(262, 2, 130, 48)))).Over();
    }

    protected override void OnOpen(object? userData)
    {
        m_Elves = userData is DRElfConfig next ? ElfListManager.Instance.NewWith(next) : [];
        m_Card.ActiveSelf = m_Elves is [var first, ..] && ElfListManager.Instance.IsKnown(first);
        m_ObjMain.ActiveSelf = !m_Card.ActiveSelf;
        m_IsSeen = false;
        base.OnOpen(userData);
        if (m_Elves is not [var elf, ..])
        {
            WhileOpen.Delay(0, Close);
            return;
        }

        m_TxtName.Value = $"{elf.Name} {Texts.Get("Common/Level1", elf.Level)}";
        m_TxtDesc.Value = elf.Desc;
        ShowGift();
        if (IsAside)
        {
            FillCard();
            // A press that was on its way before the card came doesn't take it away unseen.
            m_BtnCard.ActiveSelf = false;
            WhileOpen.Delay(c_Seen, () => m_BtnCard.ActiveSelf = true);
            LeaveWhenRead();
            return;
        }

        m_ImageQuality.Add(Ui.Picture(UIExtension.GetQualitypjSpritePath((int)elf.Quality), 130).At(0.5f, 0.5f));
        var hero = m_IconParent.Add(Ui.Hero(new ElfView(elf.Look, ElfBody.Cute, 600), (int)elf.Quality, 460).Stand(375, 842));
        hero.LocalScale = Vector3.Zero;
        hero.ScaleTo(1, 0.5f).SetEase(Eases.OutBack);
        Effects.PlayInForm("MergeJuElfEff", m_IconParent.Add(new UINode("Effect", 1, 1).Mid(375, 560)));
    }

    /// <summary>Whoever closes it has seen it. If a tap elsewhere, a house or a journey does, it comes once more.</summary>
    public override void Close()
    {
        m_IsSeen = true;
        base.Close();
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        base.OnClose(isShutdown, userData);
        m_IconParent.DestroyChildren();
        m_ImageQuality.DestroyChildren();
        m_CardIcon.DestroyChildren();
        if (!isShutdown)
        {
            if (m_IsSeen)
            {
                ElfListManager.Instance.OnIntroduced(m_Elves);
            }
            else if (Input.WentUp || IsAtHouse || !GameEntry.UI.IsIdle(UIGroupId.Loading))
            {
                m_Elves.ForEach(static elf => ElfListManager.Instance.AwaitTurn(elf));
            }

            GuideManager.Instance.CheckNewUserGuide_CloseDiscoverNewElfForm();
        }
    }

    // Several stand in a row, and their names below them.
    private void FillCard()
    {
        bool isAlone = m_Elves.Count == 1;
        m_Card.Sized(c_Wide, isAlone ? 232 : 258);
        m_CardShare.Put(isAlone ? 166 : 95, isAlone ? 152 : 180, 390, 52);
        (m_CardName.Value, m_CardDesc.Value) = isAlone ? (m_TxtName.Value, m_TxtDesc.Value) : ("", "");
        string[] names = isAlone ? [] : [.. m_Elves.Select(static elf => elf.Name).Distinct()];
        m_CardNames.Value = string.Join(" · ", names.Length > c_Named ? [.. names.Take(c_Named - 1), "..."] : names);
        float step = MathF.Min(140, (c_Wide - 140) / (m_Elves.Count - 1));
        float first = isAlone ? 70 : (c_Wide - 40 - step * (m_Elves.Count - 1)) / 2;
        for (int i = 0; i < m_Elves.Count; i++)
        {
            m_CardIcon.Add(new ElfView(m_Elves[i].Look, ElfBody.Cute, isAlone ? 150 : 100).Stand(first + i * step, isAlone ? 152 : 90));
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
            (IsAside ? m_CardGift : m_ShareItemImg).Add(Ui.Pill(UIExtension.GetUIEntityAssetName(share.ShareReward!.ID), $"+{share.ShareReward.Num * m_Elves.Count}")
                .With(new Button("BtnGift").OnClicked(OnBtnShare).Over()));
        }
    }

    private void OnBtnShare()
    {
        if (GameEntry.UISubView.HasUISubView(m_ShareView) || GameEntry.UISubView.IsLoadingUISubView(m_ShareView))
        {
            return;
        }

        var elves = m_Elves;
        m_ShareView = WhileOpen.OpenUISubView(UISubViewId.ShareView, new ShareParam(this, Share.NewElf, [.. elves.Select(static elf => elf.ID)], () =>
        {
            ElfListManager.Instance.OnIntroduced(elves);
            // Others may introduce themselves by now.
            if (m_Elves == elves)
            {
                OnPaid();
            }
        }, IsAside ? m_Card : null));
    }

    // Its time stands still while something lies above it, a finger is down, or the gift is on its way. Whoever plays on leaves the question how to share it,
    // and has decided.
    private void LeaveWhenRead()
    {
        float left = m_CardShare.ActiveSelf ? c_Decided : c_Read;
        WhileOpen.EachFrame(() =>
        {
            if (IsPressedBeside)
            {
                left = MathF.Min(left, c_Read);
                if (GetBelow<ShareView>() is { } question)
                {
                    GameEntry.UISubView.TryCloseUISubView(question.SerialId);
                }
            }

            if (IsAtHouse && GetBelow<ShareView>(true) == null)
            {
                GameEntry.UI.CloseUIForm(this);
                return;
            }

            if (UIGroup.CurrentUIForm == this && GetBelow<ShareView>(true) == null && !Input.IsDown && GameEntry.UI.IsIdle(UIGroupId.Loading) && GameEntry.UI.IsIdle(UIGroupId.Dialog) && (left -= Clock.Delta) <= 0)
            {
                Close();
            }
        });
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
