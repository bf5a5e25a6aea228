namespace Vantry.Game;

/// <summary>The stages of a chapter along a trail. The elf waits at the next one.</summary>
public sealed class LevelSelectionForm : UGuiForm
{
    private const float c_BelowFirst = 324;
    private const float c_AboveLast = 335;
    private const float c_Step = 225;

    private UINode m_Frame = null!;

    protected override UINode Build() => new UINode("Levels").As(out m_Frame).Stretched();

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        var chapter =
            userData as DRChapterList ?? StageChapterMgr.Instance.CurChapter ?? GameEntry.ConfigTable.Tables.DTChapterList.DataList[0];
        var page = m_Frame.Add(
            new ScenePage(Texts.Get(chapter.KeyName), Backdrops.Ground(chapter.Icon[0])) { Level = chapter.ID, Close = Close }
        );
        DRStageList[] levels = [.. StageChapterMgr.Instance.ChapterStageDicts[chapter.ID]];
        // The trail is longer than the screen if the chapter has many stages.
        float length = MathF.Max(Screen.DesignSize.Y, c_BelowFirst + c_AboveLast + (levels.Length - 1) * c_Step);
        var trail = new UINode("Trail").Sized(0, length);
        var scroll = page.Scene.Add(new ScrollView(isVertical: true, trail) { ShowsBar = false }.Stretched());
        trail.Sized(0, length);
        Vector2[] stops = [.. levels.Select((level, i) => new Vector2(375 + level.StartPoint.X, length - c_BelowFirst - i * c_Step))];
        if (stops.Length > 1)
        {
            trail.Add(new ProgressPath(stops) { IsDotted = true }.Stretched());
        }

        for (int i = 0; i < levels.Length; i++)
        {
            AddStop(trail, levels[i], stops[i], i + 1);
        }

        int current = Array.FindLastIndex(levels, StageChapterMgr.Instance.CheckCurLevel);
        scroll.Offset = Math.Clamp(stops[Math.Max(0, current)].Y - Screen.DesignSize.Y / 2, 0, length - Screen.DesignSize.Y);
        if (current >= 0)
        {
            var next = levels[current];
            page.SetButtons(
                Ui.Button(Texts.Get("Stage/Play", Texts.Get(next.KeyName)), Theme.Go, () => ClickAction(next)).Named("BtnPlay")
            );
        }
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        m_Frame.DestroyChildren();
        base.OnClose(isShutdown, userData);
    }

    private static void AddStop(UINode stage, DRStageList level, Vector2 at, int number)
    {
        bool isPassed = StageChapterMgr.Instance.CheckLevelPassed(level);
        bool isNext = StageChapterMgr.Instance.CheckCurLevel(level);
        if (isNext)
        {
            stage.Add(new Rays(Theme.Lamp, 420).CenteredAt(at.X, at.Y));
        }

        var color =
            isPassed ? Theme.Gold.Lighten(0.35f)
            : isNext ? SKColors.White
            : Theme.Mist.Lighten(0.2f);
        var stop = stage.Add(
            new Button($"Level{level.ID}")
                .OnClicked(() =>
                {
                    if (isNext)
                    {
                        ClickAction(level);
                    }
                    else if (!isPassed)
                    {
                        GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.StageClosed);
                    }
                })
                .Sized(230, 190)
                .CenteredAt(at.X, at.Y)
        );
        stop.Add(
            new Surface("Dish", PageSurfaces.Dish) { Color = color }
                .Sized(isNext ? 220 : 180, isNext ? 134 : 112)
                .AtAnchor(0.5f, 0.5f, 0, -20)
        );
        var icon = stop.Add(
            new Image(Sprites.Get("GameLevelPart/Level/" + level.Icon)) { PreserveAspect = true }
                .Sized(isNext ? 170 : 140, isNext ? 130 : 106)
                .AtAnchor(0.5f, 0.5f, 0, 14)
        );
        icon.Alpha = isPassed || isNext ? 1 : 0.5f;
        stop.Add(
            Ui.OutlinedText($"{number}  {Texts.Get(level.KeyName)}", 28, isPassed || isNext ? Theme.Ink : Theme.Dusk)
                .Sized(360, 40)
                .AtAnchor(0.5f, 0, 0, -16)
        );
        if (isPassed)
        {
            stop.Add(Ui.Picture("HUD/star", 52).AtAnchor(1, 1, -24, -16));
        }
        else if (!isNext)
        {
            stop.Add(Ui.Padlock(40).AtAnchor(1, 0.5f, -20, -20));
        }
        else
        {
            stage.Add(new ElfView(Species.Crumbkin, ElfBody.Cute, 170).StandingAt(at.X - 150, at.Y + 56));
        }
    }

    // If elves are still in a stage, it goes on with them. Otherwise the player chooses some.
    private static void ClickAction(DRStageList selectedLevel)
    {
        if (StageElves.HaveStageElf)
        {
            StageChapterMgr.Instance.C_STAGE_MAP(selectedLevel.ID);
        }
        else
        {
            GameEntry.UI.OpenUIForm(UIFormId.LevelElfSelectionForm, selectedLevel);
        }
    }
}
