namespace Vantry.Game;

/// <summary>The levels of friendship with a kind of elf, each with a story and a reward for reading it.</summary>
public sealed class FavorabilityLevelForm : UGuiForm
{
    private const int c_UsualLevels = 5;
    private const float c_Step = 188;
    private const float c_SmallStep = 137;
    private const float c_CardHeight = 120;

    private readonly HashSet<int> m_Waiting = [];
    private UINode m_Icon = null!;
    private UINode m_Speech = null!;
    private UINode m_Levels = null!;
    private ScrollView m_ScrollRectLevel = null!;

    private static ElfListManager Elves => ElfListManager.Instance;

    protected override UINode Build()
    {
        var page = new ScenePage(Texts.Get("UI/ElfDetail/Favor/Level"), Scenery.Parlour, 1010) { Close = Close };
        page.Scene.Add(new UINode("Icon").As(out m_Icon).Stretched());
        page.Overlay.Add(new UINode("Speech").As(out m_Speech).Stretched());
        page.Sheet.Add(Ui.Scroll(new UINode("Levels").As(out m_Levels)).As(out m_ScrollRectLevel).Stretched(16, 10, 16, 16));
        return page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_Waiting.Clear();
        if (GameEntry.ConfigTable.Tables.DTElfConfig.GetOrDefault(Elves.CurrentInfoMaxElfConfigId) is { } elf)
        {
            m_Icon.Add(new ElfView(elf.Prefab, ElfBody.Cute, 222).StandingAt(375, 336));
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
        float step = rows.Count > c_UsualLevels ? c_SmallStep : c_Step;
        m_Levels.DestroyChildren();
        m_Levels.Sized(700, rows.Count * step + 20);
        // The first level is at the bottom.
        Vector2[] stops =
        [
            .. Enumerable.Range(0, rows.Count).Select(i => new Vector2(i % 2 == 0 ? 76 : 114, (rows.Count - i - 0.5f) * step + 6)),
        ];
        if (stops.Length > 1)
        {
            m_Levels.Add(new ProgressPath(stops) { Reached = info.FavorLevel - 1, Breadth = 38 }.Stretched());
        }

        for (int i = 0; i < rows.Count; i++)
        {
            AddLevel(rows[i], stops[i]);
        }

        bool isTelling = rows.Exists(row =>
            row.ElfFavorLevel <= info.FavorLevel && ElfListManager.GetFavorLevelRewardListStatusCheck(info, row.ElfFavorLevel) == 0
        );
        m_Speech.DestroyChildren();
        string speech =
            isTelling ? Texts.Get("UI/ElfDetail/Favor/WantsToTell")
            : info.FavorLevel < rows.Count ? Texts.Get("UI/ElfDetail/Favor/LittleCloser")
            : Texts.Get("UI/ElfDetail/Favor/AllTold");
        m_Speech.Add(Ui.SpeechBubble(speech, 236, 96).FromTopLeft(480, 130, 236, 96));
    }

    private void AddLevel(DRElfFavorLevel row, Vector2 at)
    {
        int level = row.ElfFavorLevel;
        int now = Elves.CurrentInfo.FavorLevel;
        int status = ElfListManager.GetFavorLevelRewardListStatusCheck(Elves.CurrentInfo, level);
        bool isReached = level <= now;
        var heart = Ui.Picture("Particle/heart", level == now ? 104 : 78).CenteredAt(at.X, at.Y);
        heart.IsSilhouette = !isReached;
        heart.Color = isReached ? SKColors.White : Theme.InkPale;
        m_Levels.With(
            heart,
            Ui.OutlinedText($"{level}", level == now ? 40 : 32, isReached ? Theme.Alarm.Darken(0.5f) : Theme.Ink)
                .FromTopLeft(at.X - 43, at.Y - 27, 80, 48)
        );
        var card = m_Levels.Add(
            Ui.Card(isReached && status == FavorRules.Waiting)
                .Named($"Level{level}")
                .FromTopLeft(177, at.Y - c_CardHeight / 2, 516, c_CardHeight)
        );
        card.Alpha = isReached ? 1 : 0.7f;
        string title =
            ConfigDataManager.Instance.PlotStoryDicts.GetValueOrDefault(row.StoryID) is [var first, ..]
            && GameEntry.ConfigTable.Tables.DTPlot.GetOrDefault(first) is { } plot
                ? Texts.Get(plot.PlotTitle)
                : "";
        card.Add(Ui.Text(title, Role.Body).FromTopLeft(22, 8, 250, 46));
        if (isReached)
        {
            var listen = card.Add(
                Ui.Button(
                        Texts.Get("UI/ElfDetail/Favor/Listen"),
                        status == 0 ? Theme.Go : Theme.Calm,
                        () => OnClikPlot(row),
                        "MainUI/Function/MainPlot"
                    )
                    .Named("BtnListen")
                    .FromTopLeft(20, 58, 190, 50)
            );
            listen.Add(new RedDot().AtAnchor(1, 1, 6, 6).Hidden(status != 0));
        }
        else
        {
            card.Add(Ui.Text(Texts.Get("UI/ElfDetail/Favor/StoryUnlock", level), Role.Soft).FromTopLeft(22, 62, 240, 40));
        }

        if (row.RewardItem == null)
        {
            return;
        }

        var reward = new CommonRewardInfo(row.RewardItem.ID, row.RewardItem.Num);
        if (isReached && status == FavorRules.Waiting)
        {
            card.With(
                new GiftTap(reward, 92, RewardState.Claimable, () => ClaimLevelReward(row)).FromTopLeft(262, 12, 92),
                Ui.Button(Texts.Get("Common/Btn/TakeIt"), Theme.Buy, () => ClaimLevelReward(row))
                    .Named("BtnTake")
                    .FromTopLeft(372, 30, 128, 60)
            );
            return;
        }

        card.With(
            UIExtension.Gift(reward, 92).FromTopLeft(264, 14, 92, 90),
            isReached && status == FavorRules.Taken ? Ui.Tick().FromTopLeft(414, 38, 44) : Ui.Padlock(54).FromTopLeft(410, 32, 54)
        );
    }

    // The reward is available after the story.
    private void OnClikPlot(DRElfFavorLevel row) =>
        GameEntry.UI.OpenUIForm(
            UIFormId.PlotStoryForm,
            new PlotStoryParams(PlotStoryMode.OnItsOwn, row.StoryID)
            {
                OnCloseComplete = () =>
                {
                    // The first request unlocks the reward and the second one takes it, so it is sent only while the story counts as
                    // unread.
                    if (ElfListManager.GetFavorLevelRewardListStatusCheck(Elves.CurrentInfo, row.ElfFavorLevel) == 0)
                    {
                        ClaimLevelReward(row);
                    }
                    else if (Available)
                    {
                        Show();
                    }
                },
            }
        );

    private void ClaimLevelReward(DRElfFavorLevel row)
    {
        if (m_Waiting.Add(row.ElfFavorLevel))
        {
            Elves.NotifySPECIES_GET_FAVOR_LEVEL_REWARD(
                row.ChainID,
                row.ElfFavorLevel,
                () =>
                {
                    m_Waiting.Remove(row.ElfFavorLevel);
                    if (Available)
                    {
                        Show();
                    }
                }
            );
        }
    }
}
