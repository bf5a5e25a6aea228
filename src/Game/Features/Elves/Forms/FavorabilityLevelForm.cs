namespace Vantry.Game;

/// <summary>The levels of friendship with a kind of elf, each with a story and a reward for reading it.</summary>
public sealed class FavorabilityLevelForm : UGuiForm
{
    private const int c_Usual = 5;
    private const float c_Step = 188;
    private const float c_SmallStep = 137;
    private const float c_Card = 120;

    private readonly HashSet<int> m_Waiting = [];
    private UINode m_Icon = null!;
    private UINode m_Speech = null!;
    private UINode m_Levels = null!;
    private ScrollView m_ScrollRectLevel = null!;

    private static ElfListManager Elves => ElfListManager.Instance;

    protected override UINode Build()
    {
        var place = new Place(Texts.Say("好感等级"), Scenery.Parlour, 1010) { Close = Close };
        place.Stage.Add(new UINode("Icon").As(out m_Icon).Over());
        place.Float.Add(new UINode("Speech").As(out m_Speech).Over());
        place.Sheet.Add(Ui.Scroll(new UINode("Levels").As(out m_Levels)).As(out m_ScrollRectLevel).Over(16, 10, 16, 16));
        return place;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_Waiting.Clear();
        if (GameEntry.ConfigTable.Tables.DTElfConfig.GetOrDefault(Elves.CurrentInfoMaxElfConfigId) is { } elf)
        {
            m_Icon.Add(new ElfView(elf.Prefab, ElfBody.Cute, 222).Stand(375, 336));
        }

        Show();
        m_ScrollRectLevel.Offset = m_ScrollRectLevel.MaxOffset;
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        base.OnClose(isShutdown, userData);
        m_Icon.DestroyChildren();
        m_Speech.DestroyChildren();
        m_Levels.DestroyChildren();
    }

    private void Show()
    {
        var info = Elves.CurrentInfo;
        var rows = Elves.ChainElfFavorLevelDicts.GetValueOrDefault(info.KeyChain, []);
        float step = rows.Count > c_Usual ? c_SmallStep : c_Step;
        m_Levels.DestroyChildren();
        m_Levels.Sized(700, rows.Count * step + 20);
        // The first level is at the bottom.
        Vector2[] stops = [.. Enumerable.Range(0, rows.Count).Select(i => new Vector2(i % 2 == 0 ? 76 : 114, (rows.Count - i - 0.5f) * step + 6))];
        if (stops.Length > 1)
        {
            m_Levels.Add(new Road(stops) { Reached = info.FavorLevel - 1, Breadth = 38 }.Over());
        }

        for (int i = 0; i < rows.Count; i++)
        {
            AddLevel(rows[i], stops[i]);
        }

        bool isTelling = rows.Exists(row => row.ElfFavorLevel <= info.FavorLevel && ElfListManager.GetFavorLevelRewardListStatusCheck(info, row.ElfFavorLevel) == 0);
        m_Speech.DestroyChildren();
        string speech = isTelling ? Texts.Say("有件事想告诉你。") : info.FavorLevel < rows.Count ? Texts.Say("再熟一点，就告诉你。") : Texts.Say("你什么都知道啦。");
        m_Speech.Add(Ui.Speech(speech, 236, 96).Put(480, 130, 236, 96));
    }

    private void AddLevel(DRElfFavorLevel row, Vector2 at)
    {
        int level = row.ElfFavorLevel;
        int now = Elves.CurrentInfo.FavorLevel;
        int status = ElfListManager.GetFavorLevelRewardListStatusCheck(Elves.CurrentInfo, level);
        bool isReached = level <= now;
        var heart = Ui.Picture("Particle/heart", level == now ? 104 : 78).Mid(at.X, at.Y);
        heart.IsShape = !isReached;
        heart.Color = isReached ? SKColors.White : Theme.InkPale;
        m_Levels.With(heart, Ui.Shout($"{level}", level == now ? 40 : 32, isReached ? Theme.Alarm.Dark(0.5f) : Theme.Ink).Put(at.X - 43, at.Y - 27, 80, 48));
        var card = m_Levels.Add(Ui.Card(isReached && status == FavorRules.Waiting).Named($"Level{level}").Put(177, at.Y - c_Card / 2, 516, c_Card));
        card.Alpha = isReached ? 1 : 0.7f;
        string title = ConfigDataManager.Instance.PlotStoryDicts.GetValueOrDefault(row.StoryID) is [var first, ..]
            && GameEntry.ConfigTable.Tables.DTPlot.GetOrDefault(first) is { } plot ? Texts.Get(plot.PlotTitle) : "";
        card.Add(Ui.Text(title, Role.Body).Put(22, 8, 250, 46));
        if (isReached)
        {
            var listen = card.Add(Ui.Button(Texts.Say("听一听"), status == 0 ? Theme.Go : Theme.Calm, () => OnClikPlot(row), "MainUI/Function/MainPlot").Named("BtnListen")
                .Put(20, 58, 190, 50));
            listen.Add(new RedDot().At(1, 1, 6, 6).Hidden(status != 0));
        }
        else
        {
            card.Add(Ui.Text(Texts.Get("UI/ElfDetail/Favor/StoryUnlock", level), Role.Soft).Put(22, 62, 240, 40));
        }

        if (row.RewardItem == null)
        {
            return;
        }

        var reward = new CommonRewardInfo(row.RewardItem.ID, row.RewardItem.Num);
        if (isReached && status == FavorRules.Waiting)
        {
            card.With(new GiftTap(reward, 92, Progress.Ready, () => Ask(row)).Put(262, 12, 92),
                Ui.Button(Texts.Say("领取"), Theme.Buy, () => Ask(row)).Named("BtnTake").Put(372, 30, 128, 60));
            return;
        }

        card.With(UIExtension.Gift(reward, 92).Put(264, 14, 92, 90),
            isReached && status == FavorRules.Taken ? Ui.Tick().Put(414, 38, 44) : Ui.Padlock(54).Put(410, 32, 54));
    }

    // The reward is available after the story.
    private void OnClikPlot(DRElfFavorLevel row) => GameEntry.UI.OpenUIForm(UIFormId.PlotStoryForm, new PlotStoryParams(PlotStoryMode.OnItsOwn, row.StoryID)
    {
        OnCloseComplete = () =>
        {
            // The first request unlocks the reward and the second one takes it, so it is sent only while the story counts as unread.
            if (ElfListManager.GetFavorLevelRewardListStatusCheck(Elves.CurrentInfo, row.ElfFavorLevel) == 0)
            {
                Ask(row);
            }
            else if (Available)
            {
                Show();
            }
        }
    });

    private void Ask(DRElfFavorLevel row)
    {
        if (m_Waiting.Add(row.ElfFavorLevel))
        {
            Elves.NotifySPECIES_GET_FAVOR_LEVEL_REWARD(row.ChainID, row.ElfFavorLevel, () =>
            {
                m_Waiting.Remove(row.ElfFavorLevel);
                if (Available)
                {
                    Show();
                }
            });
        }
    }
}
