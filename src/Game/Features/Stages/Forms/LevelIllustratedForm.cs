namespace Vantry.Game;

/// <summary>The handbook of a stage: its chains, the items that were found, and the rewards for them.</summary>
public sealed class LevelIllustratedForm : UGuiForm
{
    private readonly Badge m_Stars = new("", Theme.Buy);
    private UINode m_Hero = null!;
    private Text m_DefNameTxt = null!;
    private Text m_DefDescTxt = null!;
    private ScrollView m_Chains = null!;
    private TextButton m_BtnAccess = null!;
    private DRStageItemDef? m_Selected;

    private static StageLevelIllustratedMgr Book => StageLevelIllustratedMgr.Instance;

    protected override UINode Build()
    {
        var page = new ScenePage(Texts.Get("Stage/Book"), Scenery.Study, 800) { MinHeight = 440, Close = Close };
        page.Scene.With(Ui.Glow(460).CenteredAt(250, 330), new UINode("Hero", 300, 360).As(out m_Hero).StandingAt(250, 500));
        page.Overlay.With(
            Ui.Card().FromTopLeft(418, 186, 310, 216),
            Ui.Text("", Role.Heading, 0.5f).As(out m_DefNameTxt).FromTopLeft(434, 202, 278, 50),
            Ui.Paragraph("", Role.Note, 0.5f).As(out m_DefDescTxt).FromTopLeft(434, 252, 278, 136),
            Ui.Row(Ui.Picture("EntityUI/Prism", 52), m_Stars.Sized(110, 44)).FromTopLeft(50, 96, 180, 56),
            Ui.Button(Texts.Get("UI/ItemAccess/Get"), Theme.Calm, OnClickAccessBtn).As(out m_BtnAccess).FromTopLeft(433, 420, 280, 58)
        );
        page.SetContent(Ui.Scroll().As(out m_Chains));
        return page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_Selected = userData as DRStageItemDef ?? Book.ChainsByFind.SelectMany(static each => each.Items).FirstOrDefault(Book.IsFound);
        Refresh();
        // Elves go on working while the form is open, and may find something.
        Follow<SetStageTaskInfoStateEventArgs>(Refresh);
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        m_Chains.Content.DestroyChildren();
        m_Hero.DestroyChildren();
        base.OnClose(isShutdown, userData);
    }

    private void Refresh()
    {
        m_Stars.Label.Value = $"{Book.StageLevelGetStarValue}/{Book.StageLevelStarValue}";
        m_Chains.Content.DestroyChildren();
        foreach (var (chain, items) in Book.ChainsByFind)
        {
            int found = items.Count(Book.IsFound);
            var grid = Ui.Grid(124, 122);
            foreach (var item in items)
            {
                grid.Add(SlotOf(item));
            }

            m_Chains.Content.With(
                Ui.Row(
                        Ui.Text(found == 0 ? "???" : Texts.Get(chain.ChainName), Role.Heading),
                        Ui.Spacer(),
                        Ui.Text(found == 0 ? Texts.Get("UI/Illustrated/NotFound") : $"{found}/{items.Length}", Role.Soft)
                    )
                    .Sized(0, 44),
                grid
            );
        }

        m_Hero.DestroyChildren();
        if (m_Selected is { } selected)
        {
            m_Hero.Add(
                Ui.Hero(new Image(Sprites.Get("Item/" + selected.Prefab)) { PreserveAspect = true }.Sized(220), (int)selected.Quality)
                    .AtAnchor(0.5f, 0)
            );
        }

        m_BtnAccess.ActiveSelf = m_Selected != null;
        m_DefNameTxt.Value = m_Selected?.Name ?? "";
        m_DefDescTxt.Value = m_Selected?.Desc ?? "";
    }

    private void OnClickAccessBtn() => GameEntry.UI.OpenItemAccessForm(m_Selected!.ID);

    private Slot SlotOf(DRStageItemDef item)
    {
        bool isFound = Book.IsFound(item);
        var slot = new Slot(Sprites.Get("Item/" + item.Prefab), (int)item.Quality, item.Star > 0 ? $"+{item.Star}" : "")
        {
            IsUnknown = !isFound,
        };
        slot.Clicked += () =>
        {
            if (isFound)
            {
                m_Selected = item;
                Refresh();
            }
            else
            {
                GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.NotMetYet);
            }
        };
        return slot;
    }
}
