namespace Vantry.Game;

/// <summary>A letter between two elves that are friends, with its reward.</summary>
public sealed class ElfRelationshipMessageForm : UGuiForm
{
    private UINode m_Letter = null!;
    private ElfRelationshipMessageFormParam? m_ElfRelationshipMessageFormParam;

    protected override UINode Build() =>
        AnimatePanel(
            new Surface("Letter", SocialSurfaces.Letter, 24)
                .Sized(638, 620)
                .AtAnchor(0.5f, 0.5f, 0, 40)
                .With(new UINode("Inside").As(out m_Letter).Stretched(), new CloseButton().OnClicked(Close).AtAnchor(1, 1, 24, 24))
        );

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_ElfRelationshipMessageFormParam = (ElfRelationshipMessageFormParam)userData!;
        Show(m_ElfRelationshipMessageFormParam.Status);
        var elves = ElfListManager.Instance;
        elves.FriendsChanged += ReceiveComplete;
        WhileOpen.OnEnd(() => elves.FriendsChanged -= ReceiveComplete);
    }

    private void ReceiveComplete()
    {
        var (tie, index, _) = m_ElfRelationshipMessageFormParam!;
        Show(ElfListManager.StateOf(ElfListManager.Instance.ChainElfRelationshipServerData[tie.ID], index + 1));
    }

    private void Show(int status)
    {
        var (tie, index, _) = m_ElfRelationshipMessageFormParam!;
        var friend = tie[index + 1];
        m_Letter.DestroyChildren();
        m_Letter.With(
            new Surface("Stamp", SocialSurfaces.Stamp, 8) { Color = Theme.Sea }
                .FromTopLeft(470, 34, 128, 140)
                .With(new Portrait($"Elf/{friend.Chain}").Stretched(16, 18, 16, 26)),
            Ui.Text(Texts.Get("UI/ElfDetail/ElfTie/WriteTo", Texts.Get($"Elf/{tie.ID}")), Role.Soft).FromTopLeft(44, 66, 410, 40),
            Ui.Paragraph(Texts.Get(friend.Note), Role.Heading).FromTopLeft(44, 200, 550, 150),
            Ui.Text($"— {Texts.Get(friend.Name)}", Role.Body, 1).FromTopLeft(44, 356, 550, 44)
        );
        var rewards = RewardInfoManager.GetRewardInfoByRewardGroupId(friend.Reward);
        if (status is not (FavorRules.Met or FavorRules.Thanked) || rewards.Count == 0)
        {
            return;
        }

        bool isTaken = status == FavorRules.Thanked;
        void Take() => ElfListManager.Instance.ELF_RELATIONSHIP_REWARD(tie.ID, index + 1);
        m_Letter.Add(
            new GiftTap(rewards[0], 110, isTaken ? RewardState.Claimed : RewardState.Claimable, Take).FromTopLeft(
                isTaken ? 264 : 84,
                452,
                110
            )
        );
        if (!isTaken)
        {
            m_Letter.Add(Ui.Button(Texts.Get("Common/Btn/TakeIt"), Theme.Buy, Take).Named("BtnReward").FromTopLeft(226, 462, 320, 84));
        }
    }
}
