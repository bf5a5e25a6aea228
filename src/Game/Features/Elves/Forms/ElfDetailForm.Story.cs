/*
 * Builds the page that lists the stories of the elf's chain and collects the reward for each.
 * BindStory draws a story by its reward state, StoryCellEvent asks for the reward behind a click
 * mask, and the answer rebinds the list so that BindStory can play the seal's animation.
 * m_JustTold carries the story from the answer to that redraw.
 */
namespace Vantry.Game;

// The page with a story for each level of the elf that the player has reached, and a reward for reading it.
public partial class ElfDetailForm
{
    private const float c_MaxWaitSeconds = 3;
    private const float c_UnlockTime = 0.65f;
    /// <summary>
    /// The list gets this much padding, and an inset smaller by the same amount, 52 - 16 = 36, so
    /// the cards keep their place and the list has spare room at that edge.
    /// </summary>
    private const float c_HatMargin = 16;

    private ListView m_StoryScrollRect = null!;
    private Owned? m_HideClickMask;
    private DRElfConfig? m_JustTold;

    private ScenePage InitStoryData()
    {
        var row = Row!;
        var page = new ScenePage(row.Name, Scenery.Evening, c_SheetHeight) { Close = Close };
        page.Scene.Add(new ElfView(row.FigureName, ElfBody.Idle, 430).StandingAt(375, 690));
        var stories = ConfigDataManager.Instance.ChainElfDefDicts[row.KeyChain];
        m_StoryScrollRect = page.Sheet.Add(
            new ListView(static () => new UINode("Story"), (cell, i) => BindStory(cell, stories[i]))
            {
                CellSize = new Vector2(0, 152),
                Gap = 10,
                ContentPadding = new Padding(0, c_HatMargin, 0, 0),
                ShowsBar = false,
            }.Stretched(33, 20, 33, 52 - c_HatMargin)
        );
        m_StoryScrollRect.SetCount(stories.Count);
        return page;
    }

    private void BindStory(UINode cell, DRElfConfig story)
    {
        int state = Elves.GetCurrentInfoLevelStoryRewardStart(story.KeyChain, story.Level);
        var reward = new CommonRewardInfo(story.StoryReward.ID, story.StoryReward.Num);
        // A cell is bound again on each Rebind, so what it held before must go first.
        cell.DestroyChildren();
        var card = cell.Add(Ui.Card(state == FavorRules.Waiting).Stretched());
        card.Add(
            new Surface("Niche", PageSurfaces.Niche, 10) { Color = state == 0 ? Theme.Off : Theme.Quality[1] }.FromTopLeft(14, 12, 124, 128)
        );
        card.Add<UINode>(
            state == 0
                ? ElfView.LockedSilhouette(story.Prefab, 118).StandingAt(76, 134)
                : new ElfView(story.FigureName, ElfBody.Cute, 118).StandingAt(76, 134)
        );
        card.With(
            Ui.Stars(story.Level, story.Level, 28).FromTopLeft(154, 12, 330, 32),
            Ui.Paragraph(
                    state == 0 ? Texts.Get("Common/Level1", story.Level) : Texts.Get(story.StoryDesc),
                    state == 0 ? Role.Soft : Role.Note
                )
                .FromTopLeft(154, 44, 350, 104)
        );
        if (state == FavorRules.Waiting)
        {
            card.Add(new GiftTap(reward, 80, RewardState.Claimable, () => StoryCellEvent(story)).FromTopLeft(552, 10, 80));
            card.Add(Ui.Button(Texts.Get("Common/Btn/TakeIt"), Theme.Buy, () => StoryCellEvent(story)).FromTopLeft(516, 94, 152, 50));
            return;
        }

        card.Add(Ui.Text(Texts.Get("UI/ElfDetail/Story/UnlockReward"), Role.Tiny, 0.5f).FromTopLeft(500, 114, 182, 30));
        card.Add(UIExtension.Gift(reward, 100).FromTopLeft(541, 14, 100, 98)).Alpha = state == FavorRules.Taken ? 0.5f : 1;
        if (state == FavorRules.Taken)
        {
            var tick = card.Add(Ui.Tick().FromTopLeft(616, 2, 44));
            // Each taken story has a tick, but only the one just claimed gets the animation. This
            // needs its state to be Taken by the time StoryCellEvent rebinds the list.
            if (story == m_JustTold)
            {
                PlayUnlock(card, tick);
            }
        }
    }

    // The seal breaks, and a tick takes its place.
    private void PlayUnlock(UINode card, UINode tick)
    {
        // Clearing it here makes the animation play once; later rebinds show the plain tick.
        m_JustTold = null;
        // (591, 63) is the middle of the gift: 541 + 100 / 2 and 14 + 98 / 2. The seal is gone
        // after 0.325 seconds, while the tick takes the full 0.65, after which the rewards open.
        var seal = card.Add(Ui.Picture("Common/cctb_3", 78).CenteredAt(591, 63));
        seal.ScaleTo(1.8f, c_UnlockTime / 2).SetEase(Eases.OutQuad);
        seal.FadeTo(0, c_UnlockTime / 2).OnComplete(seal.Destroy);
        Effects.PlayInForm("ChainMergeEff", card.Add(new UINode("Effect", 1, 1).CenteredAt(591, 63)));
        tick.LocalScale = new Vector3(2.4f);
        tick.ScaleTo(1, c_UnlockTime).SetEase(Eases.OutBack);
    }

    private void StoryCellEvent(DRElfConfig story)
    {
        // The mask blocks further taps until the answer. The timer lifts it if none comes in time,
        // and the timer of an earlier tap has to end first, or it would lift this mask too soon.
        m_ClickMaskObj.ActiveSelf = true;
        m_HideClickMask?.End();
        m_HideClickMask = WhileOpen.Delay(c_MaxWaitSeconds, HideClickMask);
        Elves.NotifySPECIES_GET_LEVEL_REWARD(
            story,
            gains =>
            {
                // If the form has closed or shows another tab, there is no list to animate, so the
                // rewards open at once.
                if (!Available || m_Tab != c_Story)
                {
                    RewardInfoManager.OpenRewardInfo(gains);
                    return;
                }

                m_JustTold = story;
                m_StoryScrollRect.Rebind();
                WhileOpen.Delay(
                    c_UnlockTime,
                    () =>
                    {
                        RewardInfoManager.OpenRewardInfo(gains);
                        HideClickMask();
                    }
                );
            },
            HideClickMask
        );
    }

    private void HideClickMask()
    {
        // Ending the timer also when the answer came first keeps it from hiding the mask of a
        // later tap.
        m_HideClickMask?.End();
        m_ClickMaskObj.ActiveSelf = false;
    }
}
