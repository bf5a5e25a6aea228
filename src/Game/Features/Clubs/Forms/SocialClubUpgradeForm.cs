namespace Vantry.Game;

/// <summary>The next level of the player's club: what it takes, and what it brings.</summary>
public sealed class SocialClubUpgradeForm : UGuiForm
{
    private const float c_Blocked = 1;

    private Window m_Window = null!;
    private UINode UpgradeDecsObj = null!;
    private FaceButton upgradeBtn = null!;
    private bool m_HasGrown;

    private static SocialClubMgr Clubs => SocialClubMgr.Instance;

    protected override UINode Build()
    {
        m_Window = Ui.Window(Texts.Say("升级"), 620, 640, Ui.Column(Ui.Column().As(out UpgradeDecsObj),
            Ui.Row(Ui.Spacer(), Ui.Button("", Theme.Buy, UpgradeOnClick).As(out upgradeBtn).Sized(320, 80), Ui.Spacer()).Sized(0, 92)), Close);
        return PopUp(m_Window.Fit(300).Behind(new ElfView("1009", ElfBody.Cute, 240), 0, 150).At(0.5f, 0.5f));
    }

    protected override void OnOpen(object? userData)
    {
        m_HasGrown = false;
        Show();
        base.OnOpen(userData);
    }

    // What is shown after the step is what was promised before it.
    private void Show()
    {
        if (Clubs.SelfClubInfo is not { } club)
        {
            return;
        }
        var rows = GameEntry.ConfigTable.Tables.DTGuildLevel;
        int level = club.Level - (m_HasGrown ? 1 : 0);
        var (row, next) = (rows.GetOrDefault(level), rows.GetOrDefault(level + 1));
        UpgradeDecsObj.DestroyChildren();
        var plates = Ui.Row(new SocialClubLevel(120, level));
        plates.Main = Align.Center;
        if (next != null)
        {
            plates.With(new Surface("Becomes", Furniture.Becomes, 4) { Color = Theme.Go }.Sized(64, 46),
                new SocialClubLevel(m_HasGrown ? 160 : 120, level + 1, m_HasGrown ? 1 : 0));
        }
        UpgradeDecsObj.Add(plates.Sized(0, 136));
        if (row != null && next != null)
        {
            Add(SocialClubMemberHolder.TitleOf(ClubRules.VicePresident), row.VicePresidentLimit, next.VicePresidentLimit);
            Add(Texts.Say("社员"), row.MemberLimit, next.MemberLimit);
        }
        bool canGrow = ClubRules.CanGrow(GameEntry.ConfigTable.Tables, club.Level, club.LevelExp);
        if (!m_HasGrown)
        {
            int exp = row?.Exp ?? 0;
            UpgradeDecsObj.Add(new Bar(Theme.Go)
            {
                Value = exp < 1 ? 1 : Math.Clamp((float)club.LevelExp / exp, 0, 1),
                Caption = next == null ? Texts.Get("Common/LevelMax") : $"{club.LevelExp}/{exp}"
            }.Sized(0, 36));
        }
        (upgradeBtn.Label, upgradeBtn.Color, upgradeBtn.IsEnabled) = m_HasGrown ? (Texts.Get("Common/Btn/Confirm"), Theme.Go, true)
            : (Texts.Say("升级"), canGrow ? Theme.Buy : Theme.Off, canGrow);
    }

    private void Add(string name, int before, int now)
    {
        if (now > before)
        {
            UpgradeDecsObj.Add(Ui.CardRow(70, Ui.Text(name).Growing(), Ui.Becomes($"{before}", $"{now}")));
        }
    }

    private void UpgradeOnClick()
    {
        if (m_HasGrown)
        {
            Close();
            return;
        }
        Clubs.C_CLUB_UP_LEVEL(() =>
        {
            if (Available)
            {
                m_HasGrown = true;
                Show();
                // Nobody taps it away before having seen it.
                upgradeBtn.IsEnabled = false;
                WhileOpen.Delay(c_Blocked, () => upgradeBtn.IsEnabled = true);
            }
        });
    }
}
