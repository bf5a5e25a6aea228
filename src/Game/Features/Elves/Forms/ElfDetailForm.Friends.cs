/*
 * Builds and redraws the page on which the current elf's friends stand around it, and sends the
 * requests that introduce a friend or claim the reward for meeting them all. InitRelationship
 * makes the page with three empty layers, and UpdateRelationship fills them from the ties in the
 * configuration and the states from the server. OnFriendsChanged calls UpdateRelationship again,
 * so taps work with the states of the latest redraw. Friends are counted from 0 on the page but
 * from 1 in the ties, states and requests, where slot 0 stands for the total reward.
 */
using MergeElf;

namespace Vantry.Game;

// The page with the elf's friends. Two elves that both live on the island can be introduced, then write letters and give rewards.
public partial class ElfDetailForm
{
    private const float c_NameZoomTime = 1;
    private const float c_NameStayTime = 2;

    /// <summary>
    /// The centres of the friends' faces, taken by the tie's index, so there must be no more than
    /// four ties: a fifth would be out of range. An x below 375, where the elf itself stands, means
    /// the left side, and AddFriend mirrors its offsets by it.
    /// </summary>
    private static readonly Vector2[] s_FriendPlaces = [new(132, 236), new(618, 236), new(118, 510), new(632, 510)];

    /// <summary>
    /// Roads, faces and total each have their own layer, so a redraw can empty them and leave the
    /// scenery and the elf alone.
    /// </summary>
    private UINode m_Roads = null!;
    private UINode m_elfRelationshipItems = null!;
    private UINode m_Total = null!;

    /// <summary>
    /// Show hides the friends tab unless this holds. UpdateRelationship relies on it when it
    /// indexes both dictionaries without a check, and so does AddTotal when it reads the first tie
    /// and divides by their number.
    /// </summary>
    private static bool HasFriends =>
        ConfigDataManager.Instance.ElfTieDic.GetValueOrDefault(Elves.CurrentInfo.KeyChain) is { Count: > 0 }
        && Elves.ChainElfRelationshipServerData.ContainsKey(Elves.CurrentInfo.KeyChain);

    private ScenePage InitRelationship()
    {
        var row = Row!;
        var page = new ScenePage(row.Name, Scenery.Evening with { HorizonHeight = 420, Clearing = 0.58f }, c_SheetHeight) { Close = Close };
        page.Scene.With(
            new UINode("Roads").As(out m_Roads).Stretched(),
            Ui.Glow(600, Theme.Lamp).FromTopLeft(75, 150),
            new ElfView(row.FigureName, ElfBody.Cute, 340).StandingAt(375, 660)
        );
        page.Overlay.Add(new UINode("Friends").As(out m_elfRelationshipItems).Stretched());
        page.Sheet.Add(new UINode("Total").As(out m_Total).Stretched());
        // This comes last, since UpdateRelationship needs all three nodes assigned above.
        UpdateRelationship();
        return page;
    }

    private void UpdateRelationship()
    {
        m_Roads.DestroyChildren();
        m_elfRelationshipItems.DestroyChildren();
        m_Total.DestroyChildren();
        var ties = ConfigDataManager.Instance.ElfTieDic[Elves.CurrentInfo.KeyChain];
        var states = Elves.ChainElfRelationshipServerData[Elves.CurrentInfo.KeyChain];
        for (int i = 0; i < ties.Count; i++)
        {
            AddFriend(ties[i], i, ElfListManager.StateOf(states, i + 1));
        }

        AddTotal(ties, states);
    }

    private void AddFriend(DRElfTie tie, int index, int state)
    {
        var at = s_FriendPlaces[index];
        var friend = tie[index + 1];
        // The road starts 40 to the left or right of the elf, on the friend's side.
        var lawn = new Vector2(s_FriendPlaces[index].X < 375 ? 335 : 415, 650);
        bool hasMet = state >= FavorRules.Met;
        string species = Tables.DTElfConfig[ConfigDataManager.Instance.GetElfMaxConfigId(friend.Chain)].Prefab;
        // The road's middle point is halfway, then moved 34 towards the centre and 60 down, which
        // bends it. For the first friend, halfway from (335, 650) to (132, 236) is (233.5, 443),
        // which becomes (267.5, 503).
        m_Roads.Add(
            new ProgressPath(lawn, Vector2.Lerp(lawn, at, 0.5f) + new Vector2(at.X < 375 ? 34 : -34, 60), at)
            {
                Breadth = 17,
                Reached = 2,
                Color = hasMet ? Theme.Green : Theme.Off,
            }.Stretched()
        );
        var face = m_elfRelationshipItems.Add(
            new Button($"Friend{index}").OnClicked(() => OnFriend(tie, index, state)).FromTopLeft(at.X - 84, at.Y - 84, 168)
        );
        face.Add<UINode>(
            state == 0
                ? new Surface("Pill", PageSurfaces.Pill)
                    .Stretched(6, 6, 6, 6)
                    .With(ElfView.LockedSilhouette(species, 134).StandingAt(78, 146))
                : new Portrait($"Elf/{species}").Stretched(8, 8, 8, 8)
        );
        face.Add(new Portrait($"Frame/{(hasMet ? 3 : 1)}").Stretched());
        face.Add(Ui.Pill("", Texts.Get(friend.Name), 40).AtAnchor(0.5f, 0, 0, -18));
        if (friend.Travel is { } travel)
        {
            AddLocation(face, travel, at.X < 375);
        }

        if (state == FavorRules.ReadyToMeet)
        {
            face.Add(
                Ui.Button(Texts.Get("UI/ElfDetail/ElfTie/Introduce"), Theme.Go, () => OnFriend(tie, index, state))
                    .Named($"Introduce{index}")
                    .FromTopLeft(-14, 190, 196, 60)
                    .WithRedDot(6, 6, $"{tie.ID}", ElfListManager.Form, ElfListManager.Relationship, $"{friend.Chain}")
            );
        }
        else if (hasMet)
        {
            // The letter sits at the inner edge of the face, since AddLocation uses the outer one.
            // It stays for states beyond Met, so the message can be opened again, but only Met
            // draws it as claimable.
            var letter = face.Add(new UINode("Letter").FromTopLeft(at.X < 375 ? 112 : -20, -10, 78));
            letter.Add<UINode>(
                state == FavorRules.Met ? Ui.RewardSlot("HUD/letter", "", 3, 78, RewardState.Claimable) : Ui.Picture("HUD/letter", 64)
            );
            letter.Add(new Button().OnClicked(() => OnFriend(tie, index, state)).Stretched());
        }
    }

    /// <summary>
    /// Serves the face, the Introduce button and the letter. The test with &gt;= catches Met and
    /// whatever lies above it, so a request goes out only for ReadyToMeet, and a friend who is
    /// still locked gets a message.
    /// </summary>
    private static void OnFriend(DRElfTie tie, int index, int state)
    {
        if (state >= FavorRules.Met)
        {
            GameEntry.UI.OpenUIForm(UIFormId.ElfRelationshipMessageForm, new ElfRelationshipMessageFormParam(tie, index, state));
        }
        else if (state == FavorRules.ReadyToMeet)
        {
            Elves.ELF_RELATIONSHIP_REWARD(tie.ID, index + 1);
        }
        else
        {
            TipsForm.ShowMessage(Texts.Get("UI/ElfDetail/ElfTie/ElfLocking"));
        }
    }

    // The destination of a journey that the two have made. A tap shows its name for a moment.
    private static void AddLocation(UINode face, DRTravelDestination travel, bool isLeft)
    {
        var name = Ui.Pill("", Texts.Get(travel.KeyName), 44);
        var button = face.Add(new Button("Location").FromTopLeft(isLeft ? -22 : 124, -14, 66));
        button.With(
            new Surface("Pill", PageSurfaces.Pill)
                .Stretched()
                .With(Ui.Picture("Travel/Destination/Icon/" + travel.Icon).Stretched(9, 9, 9, 9)),
            name.AtAnchor(isLeft ? 0 : 1, 1, 0, 50).Hidden()
        );
        button.Clicked += () =>
        {
            // While the name is visible its sequence still runs, and a second one would scale the
            // same node. It lasts 1 + 2 + 1 = 4 seconds; hiding the name at its end allows the
            // next tap.
            if (name.ActiveSelf)
            {
                return;
            }

            name.ActiveSelf = true;
            name.LocalScale = Vector3.Zero;
            name.Scope.Sequence()
                .Append(name.ScaleTo(1, c_NameZoomTime).SetEase(Eases.OutQuart))
                .AppendInterval(c_NameStayTime)
                .Append(name.ScaleTo(0, c_NameZoomTime).SetEase(Eases.InQuart))
                .OnComplete(() => name.ActiveSelf = false);
        };
    }

    private void AddTotal(List<DRElfTie> ties, ELF_RELATIONSHIP_INFO states)
    {
        // The >= keeps a friend counted once its state goes beyond Met.
        int met = Enumerable.Range(1, ties.Count).Count(slot => ElfListManager.StateOf(states, slot) >= FavorRules.Met);
        // The total reward has its own state from the server, written with the friends' constants,
        // and isn't worked out from the count above. Any value but these two means Open, where a
        // tap gives a preview.
        var progress = states.TotalReward switch
        {
            FavorRules.Met => RewardState.Claimable,
            FavorRules.Thanked => RewardState.Claimed,
            _ => RewardState.Open,
        };
        // The group's ID is read from the first tie. A group missing from the table gives an empty
        // list, and each entry of RewardList contributes its first item.
        var rewards =
            Tables
                .DTRewardGroup.GetOrDefault(ties[0].TotalReward)
                ?.RewardList.Select(static draw => new CommonRewardInfo(draw[0].ID, draw[0].Num))
                .ToList()
            ?? [];
        string progressText = Texts.Get("UI/ElfDetail/ElfTie/UnlockRewardText", met, ties.Count);
        // The cast in FillAmount keeps the fraction: 1 of 4 fills 0.25, where whole numbers would
        // give 0.
        m_Total.With(
            new Button("m_elfRelationshipRewardBtn")
                .OnClicked(() => OnRelationshipAllUnlockRewardReceive(progress, rewards, progressText))
                .FromTopLeft(43, 62, 190, 160)
                .With(Ui.Chest(progress, Theme.Quality[3], 190).Stretched())
                .WithRedDot(0, 0, Chain, ElfListManager.Form, ElfListManager.Relationship, ElfListManager.TotalReward),
            Ui.Text(Texts.Get("UI/ElfDetail/ElfTie/UnlockReward"), Role.Heading).FromTopLeft(259, 50, 440, 46),
            Ui.Text(progressText, Role.Soft).FromTopLeft(259, 98, 440, 38),
            new Bar(Theme.Go) { FillAmount = (float)met / ties.Count, Caption = $"{met}/{ties.Count}" }.FromTopLeft(259, 146, 430, 34)
        );
        var gifts = m_Total.Add(Ui.Row().FromTopLeft(43, 262, 664, 190));
        gifts.MainAlign = Align.Center;
        gifts.Gap = 24;
        foreach (var reward in rewards)
        {
            gifts.Add(new GiftTap(reward, 150, progress, () => OnRelationshipAllUnlockRewardReceive(progress, rewards, progressText)));
        }
    }

    /// <summary>
    /// Called by the chest and by the gifts. Slot 0 with the elf's chain claims the total reward;
    /// if it is already claimed, the tap does nothing.
    /// </summary>
    private static void OnRelationshipAllUnlockRewardReceive(RewardState progress, List<CommonRewardInfo> rewards, string progressText)
    {
        if (progress == RewardState.Claimable)
        {
            Elves.ELF_RELATIONSHIP_REWARD(Elves.CurrentInfo.KeyChain, 0);
        }
        else if (progress == RewardState.Open)
        {
            GameEntry.UI.OpenUIForm(
                UIFormId.CommonRewardPreviewShowForm,
                new CommonRewardPreviewShowFormParam(rewards, Texts.Get("UI/ElfDetail/ElfTie/UnlockReward"), progressText)
            );
        }
    }
}

/// <param name="IndexValue">The index of the friend.</param>
/// <param name="Status">The status of the friendship: see <see cref="FavorRules"/>.</param>
public sealed record ElfRelationshipMessageFormParam(DRElfTie DRElfTie, int IndexValue, int Status);
