namespace Vantry.Game;

// The page with a story for each level of the elf that the player has reached, and a reward for reading it.
public partial class ElfDetailForm
{
    private const float c_LongestWait = 3;
    private const float c_Unlock = 0.65f;
    private const float c_Hats = 16;

    private ListView m_StoryScrollRect = null!;
    private Owned? m_HideClickMask;
    private DRElfConfig? m_JustTold;

    private Place InitStoryData()
    {
        var row = Row!;
        var place = new Place(row.Name, Scenery.Evening, c_Sheet) { Close = Close };
        place.Stage.Add(new ElfView(row.Look, ElfBody.Idle, 430).Stand(375, 690));
        var stories = ConfigDataManager.Instance.ChainElfDefDicts[row.KeyChain];
        m_StoryScrollRect = place.Sheet.Add(new ListView(static () => new UINode("Story"), (cell, i) => BindStory(cell, stories[i])) { Cell = new Vector2(0, 152), Gap = 10, Inner = new Padding(0, c_Hats, 0, 0), ShowsBar = false }
            .Over(33, 20, 33, 52 - c_Hats));
        m_StoryScrollRect.SetCount(stories.Count);
        return place;
    }

    private void BindStory(UINode cell, DRElfConfig story)
    {
        int state = Elves.GetCurrentInfoLevelStoryRewardStart(story.KeyChain, story.Level);
        var reward = new CommonRewardInfo(story.StoryReward.ID, story.StoryReward.Num);
        cell.DestroyChildren();
        var card = cell.Add(Ui.Card(state == FavorRules.Waiting).Over());
        card.Add(new Surface("Niche", Furniture.Niche, 10) { Color = state == 0 ? Theme.Off : Theme.Quality[1] }.Put(14, 12, 124, 128));
        card.Add<UINode>(state == 0 ? ElfView.Stranger(story.Prefab, 118).Stand(76, 134) : new ElfView(story.Look, ElfBody.Cute, 118).Stand(76, 134));
        card.With(Ui.Stars(story.Level, story.Level, 28).Put(154, 12, 330, 32),
            Ui.Paragraph(state == 0 ? Texts.Get("Common/Level1", story.Level) : Texts.Get(story.StoryDesc), state == 0 ? Role.Soft : Role.Note).Put(154, 44, 350, 104));
        if (state == FavorRules.Waiting)
        {
            card.Add(new GiftTap(reward, 80, Progress.Ready, () => StoryCellEvent(story)).Put(552, 10, 80));
            card.Add(Ui.Button(Texts.Say("领取"), Theme.Buy, () => StoryCellEvent(story)).Put(516, 94, 152, 50));
            return;
        }

        card.Add(Ui.Text(Texts.Get("UI/ElfDetail/Story/UnlockReward"), Role.Tiny, 0.5f).Put(500, 114, 182, 30));
        card.Add(UIExtension.Gift(reward, 100).Put(541, 14, 100, 98)).Alpha = state == FavorRules.Taken ? 0.5f : 1;
        if (state == FavorRules.Taken)
        {
            var tick = card.Add(Ui.Tick().Put(616, 2, 44));
            if (story == m_JustTold)
            {
                Unlock(card, tick);
            }
        }
    }

    // The seal breaks, and a tick takes its place.
    private void Unlock(UINode card, UINode tick)
    {
        m_JustTold = null;
        var seal = card.Add(Ui.Picture("Common/cctb_3", 78).Mid(591, 63));
        seal.ScaleTo(1.8f, c_Unlock / 2).SetEase(Eases.OutQuad);
        seal.FadeTo(0, c_Unlock / 2).OnComplete(seal.Destroy);
        Effects.PlayInForm("ChainMergeEff", card.Add(new UINode("Effect", 1, 1).Mid(591, 63)));
        tick.LocalScale = new Vector3(2.4f);
        tick.ScaleTo(1, c_Unlock).SetEase(Eases.OutBack);
    }

    private void StoryCellEvent(DRElfConfig story)
    {
        m_ClickMaskObj.ActiveSelf = true;
        m_HideClickMask?.End();
        m_HideClickMask = WhileOpen.Delay(c_LongestWait, HideClickMask);
        Elves.NotifySPECIES_GET_LEVEL_REWARD(story, gains =>
        {
            if (!Available || m_Tab != c_Story)
            {
                RewardInfoManager.OpenRewardInfo(gains);
                return;
            }

            m_JustTold = story;
            m_StoryScrollRect.Rebind();
            WhileOpen.Delay(c_Unlock, () =>
            {
                RewardInfoManager.OpenRewardInfo(gains);
                HideClickMask();
            });
        }, HideClickMask);
    }

    private void HideClickMask()
    {
        m_HideClickMask?.End();
        m_ClickMaskObj.ActiveSelf = false;
    }
}
