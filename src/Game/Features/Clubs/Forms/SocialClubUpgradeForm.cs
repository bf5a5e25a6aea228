/*
 * Shows the upgrade panel of the player's club and, after a successful upgrade, a celebration in
 * its place. Build creates both layers once, and OnOpen brings the panel back and fills it through
 * Show, which runs again at each ClubRefreshEventArgs. A click sends the request through
 * SocialClubMgr, which stores the new level before it calls back, so Celebrate reads the level
 * just reached. Show and Celebrate both take their rows from GainsOf.
 */
namespace Vantry.Game;

/// <summary>Shows the price and the effects of the next level of the player's club.</summary>
public sealed class SocialClubUpgradeForm : UGuiForm
{
    private const float c_ButtonPauseSeconds = 1;

    private readonly LinearBox m_Gains = Ui.Column();
    private Window m_Window = null!;
    private Celebration m_Celebration = null!;
    private UINode UpgradeDecsObj = null!;
    private TextButton upgradeBtn = null!;
    private TextButton m_Ok = null!;

    private static SocialClubMgr Clubs => SocialClubMgr.Instance;

    protected override UINode Build()
    {
        m_Window = Ui.Window(
            Texts.Get("Common/Btn/Raise"),
            620,
            640,
            Ui.Column(
                Ui.Column().As(out UpgradeDecsObj),
                Ui.Row(
                        Ui.Spacer(),
                        Ui.Button(Texts.Get("Common/Btn/Raise"), Theme.Buy, UpgradeOnClick).As(out upgradeBtn).Sized(320, 80),
                        Ui.Spacer()
                    )
                    .Sized(0, 92)
            ),
            Close
        );
        // The button is kept in m_Ok while it is passed on, because Celebrate disables it later.
        // m_Gains is handed over here once and only refilled afterwards.
        m_Celebration = new Celebration(Scenery.Garden, Texts.Get("Common/LevelReached"), m_Ok = OkButton(), m_Gains);
        return Ui.Stack(
                AnimatePanel(
                    m_Window.FitHeight(300).AddBehind(new ElfView(Species.Ladlekin, ElfBody.Cute, 240), 0, 150).AtAnchor(0.5f, 0.5f)
                ),
                m_Celebration
            )
            .Stretched();
    }

    protected override void OnOpen(object? userData)
    {
        // Celebrate leaves the window hidden and the celebration visible, so each opening has to
        // set both back.
        m_Window.ActiveSelf = true;
        m_Celebration.ActiveSelf = false;
        Show();
        Follow<ClubRefreshEventArgs>(Show);
        base.OnOpen(userData);
    }

    /// <summary>
    /// Rebuilds the contents from SelfClubInfo. Without a club it returns early and leaves the
    /// contents as they are. After an upgrade the manager fires its refresh event once the callback
    /// has returned, so this also runs while the celebration covers the form.
    /// </summary>
    private void Show()
    {
        if (Clubs.SelfClubInfo is not { } club)
        {
            return;
        }

        var rows = GameEntry.ConfigTable.Tables.DTGuildLevel;
        var row = rows.GetOrDefault(club.Level);
        // This is null when the table has no further level. The arrow and the second plate are
        // then left out, and the caption tells that the highest level is reached.
        var next = rows.GetOrDefault(club.Level + 1);
        // Show runs repeatedly, so without this each refresh would add another set of plates,
        // gains and bar below the last.
        UpgradeDecsObj.DestroyChildren();
        var plates = Ui.Row(new SocialClubLevel(120, club.Level));
        plates.MainAlign = Align.Center;
        if (next != null)
        {
            plates.With(
                new Surface("Becomes", PageSurfaces.ChangeArrow, 4) { Color = Theme.Go }.Sized(64, 46),
                new SocialClubLevel(120, club.Level + 1)
            );
        }

        UpgradeDecsObj.Add(plates.Sized(0, 136));
        // At the highest level GainsOf finds no row for the level above and returns an empty
        // array, so nothing is added.
        UpgradeDecsObj.With(GainsOf(club.Level + 1));
        int exp = row?.Exp ?? 0;
        // A missing row or a price below 1 gives a full bar, which also avoids a division by zero.
        // Otherwise 150 of 600 fills 0.25, and 700 of 600 is held at 1 while the caption still
        // reads 700/600.
        UpgradeDecsObj.Add(
            new Bar(Theme.Go)
            {
                FillAmount = exp < 1 ? 1 : Math.Clamp((float)club.LevelExp / exp, 0, 1),
                Caption = next == null ? Texts.Get("Common/LevelMax") : $"{club.LevelExp}/{exp}",
            }.Sized(0, 36)
        );
        bool canGrow = ClubRules.CanLevelUp(GameEntry.ConfigTable.Tables, club.Level, club.LevelExp);
        upgradeBtn.Color = canGrow ? Theme.Buy : Theme.Off;
        upgradeBtn.IsEnabled = canGrow;
    }

    // The effects that a level has in addition to those of the level before.
    private static UINode[] GainsOf(int level)
    {
        var rows = GameEntry.ConfigTable.Tables.DTGuildLevel;
        // Both rows are needed for a comparison: for level 5 these are rows 4 and 5.
        if (rows.GetOrDefault(level - 1) is not { } before || rows.GetOrDefault(level) is not { } now)
        {
            return [];
        }

        // Only limits that rise are listed. If the vice presidents stay at 2 and the members go
        // from 30 to 35, the result is a single row with 30 and 35.
        return
        [
            .. new (string Name, int Before, int Now)[]
            {
                (SocialClubMemberHolder.TitleOf(ClubRules.VicePresident), before.VicePresidentLimit, now.VicePresidentLimit),
                (Texts.Get("UI/Guild/Members"), before.MemberLimit, now.MemberLimit),
            }
                .Where(static gain => gain.Now > gain.Before)
                .Select(static gain => Ui.CardRow(70, Ui.Text(gain.Name).Flexible(), Ui.ValueChange($"{gain.Before}", $"{gain.Now}"))),
        ];
    }

    private void UpgradeOnClick() =>
        Clubs.C_CLUB_UP_LEVEL(() =>
        {
            // The reply comes some time after the click, so the form and the club are checked
            // again here.
            if (Available && Clubs.SelfClubInfo is { } club)
            {
                Celebrate(club.Level, club.BadgeId);
            }
        });

    private void Celebrate(int level, int badge)
    {
        m_Window.ActiveSelf = false;
        m_Celebration.ActiveSelf = true;
        m_Celebration.Number = level;
        m_Celebration.Show(
            new ElfView(Species.Finnikin, ElfBody.Cute, 270).AtAnchor(0.5f, 0, -180),
            new ElfView(Species.Ladlekin, ElfBody.Cute, 270).AtAnchor(0.5f, 0, 180),
            new SocialClubIcon(250, badge).AtAnchor(0.5f, 0, 0, 40)
        );
        // The column is reused, so the gains of an earlier celebration have to go first.
        m_Gains.DestroyChildren();
        foreach (var gain in GainsOf(level))
        {
            m_Celebration.PopIn(m_Gains.Add(gain));
        }

        // The sound loops and wouldn't end by itself, so its stop is registered as soon as it
        // plays. Without a sound there is nothing to stop.
        if (GameEntry.Sound.PlayUISound(SoundId.LevelUp, loop: true) is { } sound)
        {
            WhileOpen.OnEnd(() => GameEntry.Sound.StopSound(sound));
        }

        Effects.PlayInForm("Common/CongratEff", this, new Vector2(0, 190));
        // The button is blocked for a moment, so that the player doesn't close the form by accident.
        m_Ok.IsEnabled = false;
        WhileOpen.Delay(c_ButtonPauseSeconds, () => m_Ok.IsEnabled = true);
    }
}
