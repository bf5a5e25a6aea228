namespace Vantry.Game;

/// <summary>The level of friendship with the whole island, and the room in the bag that it adds.</summary>
public sealed class OverallFavorabilityForm : UGuiForm
{
    private UINode m_GroupRectTransform = null!;

    protected override UINode Build() =>
        AnimatePanel(
            Ui.Window(Texts.Get("UI/ElfDetail/Favor/IslandFavor"), 620, 530, new UINode("Group").As(out m_GroupRectTransform), Close)
                .AtAnchor(0.5f, 0.5f)
        );

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        var tables = GameEntry.ConfigTable.Tables;
        var player = UserDataManager.Instance;
        int level = player.GetIslandElfFavorLevel();
        var next =
            tables.DTIsFavorLevel.GetOrDefault(level) is { } row && tables.DTIsFavorLevel.GetOrDefault(level + 1) != null ? row : null;
        m_GroupRectTransform.DestroyChildren();
        m_GroupRectTransform.Add(Panel(level, isReached: true).FromTopLeft(0, next == null ? 106 : 10, 544, 176));
        if (next != null)
        {
            var panel = m_GroupRectTransform.Add(Panel(level + 1, isReached: false).FromTopLeft(0, 204, 544, 212));
            panel.Add(
                new Bar(Theme.Quality[4])
                {
                    FillAmount = Math.Min(1, (float)player.GetElfFavorAllLevel() / Math.Max(1, next.FavorCount)),
                    Caption = $"{player.GetElfFavorAllLevel()}/{next.FavorCount}",
                }.FromTopLeft(150, 154, 366, 34)
            );
        }
    }

    private static Surface Panel(int level, bool isReached)
    {
        var heart = Ui.Picture("Particle/heart", 112).FromTopLeft(20, 32, 112);
        heart.IsSilhouette = !isReached;
        heart.Color = isReached ? SKColors.White : Theme.InkPale;
        string bonus = $"<color=#5E9A3A>{FavorRules.BagBonusOf(GameEntry.ConfigTable.Tables, level)}</color>";
        return Ui.Card(isReached)
            .With(
                heart,
                Ui.OutlinedText($"{level}", 44, isReached ? Theme.Alarm.Darken(0.5f) : Theme.Ink).FromTopLeft(36, 56, 80, 56),
                Ui.Text(isReached ? Texts.Get("UI/ElfDetail/Favor/Now") : Texts.Get("UI/ElfDetail/Favor/NextLevel"), Role.Soft)
                    .FromTopLeft(150, 30, 370, 34),
                Ui.Paragraph(Texts.Get("Rights/Name/AddCountBackpackCapacity", bonus), Role.Heading).FromTopLeft(150, 66, 376, 84)
            );
    }
}
