using MergeElf;

namespace Vantry.Game;

/// <summary>All about one kind of elf: who it is, how close it is to the player, and its stories.</summary>
public sealed class ElfDetailForm : UGuiForm
{
    private const int c_Likes = 5, c_Taken = 2;

    private static readonly Vector2[] s_Thoughts = [new(142, 330), new(232, 216), new(375, 176), new(518, 216), new(608, 330)];

    private readonly List<(int ConfigId, int Count)> m_CurrentGiftList = [];
    private UINode m_Page = null!;
    private int m_CurrentSelectedItemConfigId;
    private bool m_CanClickGiveGiftBtn;

    private static ElfListManager Elves => ElfListManager.Instance;
    private static Tables Tables => GameEntry.ConfigTable.Tables;
    private static DRElfConfig Row => Tables.DTElfConfig[Elves.CurrentInfoMaxElfConfigId];
    private static int CanGiveCount => ElfListManager.DailyGiftTimesLimit + Elves.CurrentInfo.AddGiveGiftCount - Elves.CurrentInfo.GiveGiftCount;
    private static DRElfFavorLevel? FavorRow =>
        Tables.DTElfFavorLevel.DataList.Find(static row => row.ChainID == Elves.CurrentInfo.KeyChain && row.ElfFavorLevel == Elves.CurrentInfo.FavorLevel);

    protected override UINode Build() => new UINode("Page").As(out m_Page).Over();

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        (m_CurrentSelectedItemConfigId, m_CanClickGiveGiftBtn) = (0, true);
        m_CurrentGiftList.Clear();
        OnChangeToggle(0);
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        base.OnClose(isShutdown, userData);
        m_Page.DestroyChildren();
    }

    // Each page is built when it is looked at. The tab that was tapped goes with the old one, after its tap.
    private void OnChangeToggle(int index) => WhileOpen.Delay(0, () =>
    {
        m_Page.DestroyChildren();
        if (!Tables.DTElfConfig.DataList.Exists(static row => row.ID == Elves.CurrentInfoMaxElfConfigId))
        {
            Close();
            return;
        }
        var place = index switch { 0 => InitMainData(), 1 => InitGoodOpinionData(), _ => InitStoryData() };
        place.Tabs(index, OnChangeToggle, ("MainUI/Function/ElfList", Texts.Say("简介")), ("MainUI/Function/Favor", Texts.Say("好感")),
            ("MainUI/Function/MainPlot", Texts.Say("故事"))).Children[1].ActiveSelf = FunctionUnlockMgr.Instance.IsUnlocked(GameFunctionType.Favor);
        m_Page.Add(place);
        if (index == 1 && m_CurrentGiftList.Count == 0)
        {
            AskForGifts();
        }
    });

    private Place InitMainData()
    {
        var (row, intro) = (Row, Tables.DTElfIntro.GetOrDefault(Elves.CurrentInfo.KeyChain));
        var place = new Place(row.Name, Scenery.Garden, 520) { Close = Close };
        place.Stage.Add(new ElfView(row.Prefab, ElfBody.Cute, 500).Stand(375, 742));
        place.Float.With(Ui.Picture(UIExtension.GetQualitypjSpritePath((int)row.Quality), 88).Mid(66, 146), Ui.Stars(row.Level, Math.Max(5, row.Level), 40).Put(26, 190, 280, 42),
            Ui.Pill("Item/Currency/6", row.Power.ToString(CultureInfo.InvariantCulture)).Put(26, 244));
        var facts = Ui.Column(Ui.Paragraph(row.Desc, Role.Body));
        facts.Gap = 14;
        foreach (var (term, text) in intro == null ? [] : ((string, string)[])[("Birth", intro.Birth), ("Skill", intro.Skill), ("Like", intro.Like), ("Hate", intro.Hate)])
        {
            facts.Add(Ui.Paragraph(Texts.Get("UI/ElfDetail/Intro/" + term, Texts.Get(text)), Role.Note));
        }
        place.Sheet.Add(Ui.Scroll(facts).Over(40, 24, 40, 52));
        return place;
    }

    private Place InitGoodOpinionData()
    {
        var (row, info) = (Row, Elves.CurrentInfo);
        var place = new Place(row.Name, Scenery.Parlour, 560) { Close = Close };
        place.Stage.Add(new ElfView(row.Prefab, ElfBody.Idle, 400).Stand(375, 660));
        for (int i = 0; i < c_Likes; i++)
        {
            var thought = place.Float.Add(new Surface("Pill", Furniture.Pill).Put(s_Thoughts[i].X - 50, s_Thoughts[i].Y - 50, 100));
            thought.Add<UINode>(i < info.Like.Count ? Ui.Picture(UIExtension.GetUIEntityAssetName(info.Like[i])).Over(14, 14, 14, 14) : Ui.Text("?", Role.Heading, 0.5f).Over());
        }
        int need = FavorRow?.Favor ?? 0;
        bool isFull = info.Favor >= need;
        place.Float.With(Ui.Picture("Particle/heart", 96).Mid(132, 656), Ui.Shout($"{info.FavorLevel}", 36, Theme.Alarm.Dark(0.5f)).Put(92, 630, 80, 48),
            new Bar(Theme.Quality[4]) { Value = isFull ? 1 : (float)info.Favor / need, Caption = isFull ? Texts.Get("UI/LevelExplain/LevelMax") : $"{info.Favor}/{need}" }
                .Put(178, 642, 440, 34));
        place.Sheet.With(Ui.Text(Texts.Get("UI/ElfDetail/Favor/Addtime", CanGiveCount, ElfListManager.DailyGiftTimesLimit), Role.Note, 1).Put(57, 52, 570, 48),
            new Button("BtnAdd").OnClicked(OnNumAdd).Put(643, 56, 44, 44).With(new Surface("Plus", Surfaces.Plus, 4).Over()));
        var grid = Ui.Grid(118, 115);
        foreach (var (id, count) in m_CurrentGiftList)
        {
            var slot = new Slot(Sprites.Get(UIExtension.GetUIEntityAssetName(id)), (int)Tables.DTItemDef[id].Quality, $"{count}") { Alpha = m_CurrentSelectedItemConfigId is 0 || m_CurrentSelectedItemConfigId == id ? 1 : 0.6f };
            slot.Clicked += () => Select(id);
            if (info.Like.Contains(id))
            {
                slot.Add(Ui.Picture("Particle/heart", 40).At(0, 1, -6, 6));
            }
            grid.Add(slot);
        }
        place.Sheet.Add(Ui.Scroll(grid).Put(37, 116, 676, 270));
        place.Act(Ui.Button(Texts.Say("送给它"), Theme.Go, OnGiveGift).Named("BtnGive"));
        return place;
    }

    private Place InitStoryData()
    {
        var row = Row;
        var place = new Place(row.Name, Scenery.Evening, 990) { Close = Close };
        place.Stage.Add(new ElfView(row.Prefab, ElfBody.Idle, 216).Stand(375, 322));
        DRElfConfig[] stories = [.. Tables.DTElfConfig.DataList.Where(each => each.KeyChain == row.KeyChain).OrderBy(static each => each.Level)];
        var list = place.Sheet.Add(new ListView(static () => new UINode("Story"), (cell, i) => BindStory(cell, stories[i])) { Cell = new Vector2(0, 166), Gap = 14 }.Over(33, 20, 33, 52));
        list.SetCount(stories.Length);
        return place;
    }

    private void BindStory(UINode cell, DRElfConfig story)
    {
        int state = Elves.GetCurrentInfoLevelStoryRewardStart(story.KeyChain, story.Level);
        var (id, count) = (story.StoryReward.ID, story.StoryReward.Num);
        cell.DestroyChildren();
        var card = cell.Add(Ui.Card(state == 1).Over());
        card.Add(new Surface("Niche", Furniture.Niche, 10) { Color = state == 0 ? Theme.Off : Theme.Quality[1] }.Put(14, 12, 124, 142));
        card.Add<UINode>(state == 0 ? ElfView.Stranger(story.Prefab, 126).Stand(76, 146) : new ElfView(story.Prefab, ElfBody.Cute, 126).Stand(76, 146));
        card.With(Ui.Stars(story.Level, story.Level, 28).Put(154, 12, 330, 32),
            Ui.Paragraph(state == 0 ? Texts.Get("Common/Level1", story.Level) : Texts.Get(story.StoryDesc), state == 0 ? Role.Soft : Role.Note).Put(154, 48, 350, 110));
        if (state == 1)
        {
            card.Add(Ui.Gift(UIExtension.GetUIEntityAssetName(id), $"{count}", 3, 88, Progress.Ready).Put(548, 10, 88));
            card.Add(Ui.Button(Texts.Say("领取"), Theme.Buy, () => Elves.NotifySPECIES_GET_LEVEL_REWARD(story, () => OnChangeToggle(2))).Put(516, 104, 152, 52));
            return;
        }
        card.Add(new Slot(Sprites.Get(UIExtension.GetUIEntityAssetName(id)), 1, $"{count}") { Alpha = state == c_Taken ? 0.5f : 1 }.Put(540, 32, 102, 100));
        if (state == c_Taken)
        {
            card.Add(Ui.Tick().Put(616, 14, 44));
        }
    }

    private void AskForGifts() => WhileOpen.Ask(new C_ELF_SPECIES_GIFT_LIST { Token = UserDataManager.Instance.GetToken() }, (S_ELF_SPECIES_GIFT_LIST reply) =>
    {
        m_CurrentGiftList.Clear();
        m_CurrentGiftList.AddRange(reply.List.OrderByDescending(static gift => Elves.CurrentInfo.Like.Contains(gift.ItemConfigId))
            .Select(static gift => (gift.ItemConfigId, gift.Quantity)));
        if (m_CurrentGiftList.Count > 0)
        {
            OnChangeToggle(1);
        }
    });

    private void Select(int configId)
    {
        if (m_CanClickGiveGiftBtn)
        {
            m_CurrentSelectedItemConfigId = configId;
            OnChangeToggle(1);
        }
    }

    private void OnGiveGift()
    {
        int id = m_CurrentSelectedItemConfigId;
        if (!m_CanClickGiveGiftBtn || id == 0)
        {
            return;
        }
        if (Elves.CurrentInfo.Favor >= (FavorRow?.Favor ?? 0))
        {
            TipsForm.ShowMessage(Texts.Get("UI/ElfDetail/Favor/FavorFull"));
            return;
        }
        if (CanGiveCount <= 0)
        {
            TipsForm.ShowMessage(Texts.Get("UI/ElfDetail/Favor/AddtimeOut"));
            return;
        }
        m_CanClickGiveGiftBtn = false;
        Elves.ELF_SPECIES_GIVE_GIFT(Elves.CurrentInfo.KeyChain, id, isLiked => UpdateGiveComplete(id, isLiked));
    }

    private void UpdateGiveComplete(int id, bool isLiked)
    {
        if (!Available)
        {
            return;
        }
        m_CanClickGiveGiftBtn = true;
        int i = m_CurrentGiftList.FindIndex(gift => gift.ConfigId == id);
        if (i >= 0 && --System.Runtime.InteropServices.CollectionsMarshal.AsSpan(m_CurrentGiftList)[i].Count < 1)
        {
            m_CurrentGiftList.RemoveAt(i);
            m_CurrentSelectedItemConfigId = 0;
        }
        OnChangeToggle(1);
        WhileOpen.Delay(0.05f, () => Effects.PlayInForm(isLiked ? "FavorUp/BestGiftEff" : "FavorUp/GiftEff", m_Page));
    }

    private void OnNumAdd()
    {
        var constants = Tables.DTGlobalConstant.Data;
        if (Elves.CurrentInfo.AddGiveGiftCount >= constants.ExtraGiftTimes)
        {
            TipsForm.ShowMessage(Texts.Get("UITips/1203001"));
            return;
        }
        GameEntry.UI.OpenDialog(new DialogParams
        {
            Mode = 1, ContentMode = 4, Title = Texts.Get("Common/Tips"), Message = Texts.Get("UI/ElfDetail/Favor/AddtimeNote"),
            Amount = constants.ExtraGiftTimesPrize.ToString(CultureInfo.InvariantCulture), ItemEntityID = (int)CurrencyType.Diamond,
            OnClickConfirm = _ =>
            {
                if (GameResourceMgr.SatisfyResourceNum((int)CurrencyType.Diamond, constants.ExtraGiftTimesPrize, true, true))
                {
                    Elves.ELF_SPECIES_ADD_GIVE_GIFT_COUNT(Elves.CurrentInfo.KeyChain, () => OnChangeToggle(1));
                }
            }
        });
    }
}
