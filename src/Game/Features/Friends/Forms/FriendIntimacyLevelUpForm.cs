/*
 * Celebrates one level of intimacy and, when closed, opens the same form for the next level until
 * targetLevel is reached. Build creates the frame with blank contents; OnOpen fills it with the
 * figures of both players, the step from the previous level and the bonuses of the new one. The
 * param alone carries the progress from one opening to the next.
 */
namespace Vantry.Game;

/// <summary>Celebrates a new level of intimacy with a friend. Several new levels are shown one after the other.</summary>
public sealed class FriendIntimacyLevelUpForm : UGuiForm
{
    private readonly FriendIntimacyLevelTag m_tag = new();
    private readonly LinearBox m_Bonuses = Ui.Column();
    private Celebration m_Celebration = null!;
    private Text m_DescTxt = null!;
    private FriendIntimacyLevelUpParam m_param = null!;

    protected override UINode Build()
    {
        var tag = Ui.Row(m_tag.Sized(300, 38));
        tag.MainAlign = Align.Center;
        return m_Celebration = new Celebration(
            Scenery.Garden,
            Texts.Get("UI/Friends/Closeness"),
            OkButton(),
            Ui.Text("", Role.Heading, 0.5f).As(out m_DescTxt),
            tag,
            m_Bonuses
        );
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_param = (FriendIntimacyLevelUpParam)userData!;
        m_DescTxt.Value = Texts.Get("UI/Friend/IntimacyLevelup", Markup.Escape(m_param.friendName));
        m_tag.InitTag(m_param.level, 0);
        m_Celebration.Number = m_param.level;
        m_Celebration.Show(Hero([.. UserDataManager.Instance.UserCurrentPartTypeIdDicts.Values], -120), Hero(m_param.friendDressIds, 120));
        // The column is a field and keeps its children between openings, so the lines of the
        // previous level have to go first.
        m_Bonuses.DestroyChildren();
        var levels = m_Bonuses.Add(
            Ui.ValueChange(Texts.Get("Common/LevelInText", m_param.level - 1), Texts.Get("Common/LevelInText", m_param.level))
        );
        levels.MainAlign = Align.Center;
        // A level without a row in the table is still celebrated, only without bonuses.
        if (GameEntry.ConfigTable.Tables.DTIntimacyLevel.GetOrDefault(m_param.level) is { } row)
        {
            foreach (string bonus in FriendRewardItem.BonusesOf(row))
            {
                m_Celebration.PopIn(m_Bonuses.Add(Ui.Text(bonus, Role.Body, 0.5f).Sized(0, 40)));
            }
        }

        Effects.PlayInForm("Friends/CloserEff", this);
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        base.OnClose(isShutdown, userData);
        // With level 3 and targetLevel 5, closing opens level 4, then level 5, and closing that
        // one ends the chain. A shutdown ends it at once.
        if (!isShutdown && m_param.level < m_param.targetLevel)
        {
            // The with expression makes a copy, so the param of the form being closed keeps its
            // level.
            GameEntry.UI.OpenUIForm(UIFormId.FriendIntimacyLevelUpForm, m_param with { level = m_param.level + 1 });
        }
    }

    /// <summary>
    /// The x is measured from the middle: -120 puts the player on the left, 120 the friend on the
    /// right.
    /// </summary>
    private static FigureView Hero(IEnumerable<int> parts, float x)
    {
        var hero = new FigureView(AvatarBody.Create(parts)).Sized(320, 330).AtAnchor(0.5f, 0, x);
        hero.Figure.SetAnimation(AvatarBody.Clap, loops: true);
        return hero;
    }
}
