namespace Vantry.Game;

/// <summary>The bag of a stage. A tap takes an item out. Missing items can be bought in the shop.</summary>
public sealed class StageBackpackForm : UGuiForm
{
    private const float c_Height = 730;
    private const float c_CellWidth = 110;
    private const int c_Columns = 5;

    private GridBox m_Grid = null!;
    private Bar m_Count = null!;

    private static StageBackpackMgr Bag => StageBackpackMgr.Instance;

    protected override UINode Build()
    {
        animationType = UIAnimator.AnimationType.Slide;
        directionType = UIAnimator.Direction.BottomToTop;
        m_Grid = Ui.Grid(c_CellWidth, 108);
        m_Grid.Columns = c_Columns;
        m_Grid.Gap = 10;
        return AnimatePanel(
            new Surface("Satchel", BagSurfaces.Satchel, 120) { Color = Theme.Calm, IsPressTarget = true }
                .Sized(694, c_Height)
                .AtAnchor(0.5f, 0)
                .With(
                    new Surface("Lining", BagSurfaces.Lining) { Color = Theme.Calm }
                        .FromTopLeft(36, 168, 622, c_Height - 168)
                        .With(Ui.Scroll(m_Grid).Stretched(16, 0, 16, 28)),
                    Ui.Picture("MainUI/Function/Backpack", 62).FromTopLeft(84, 42),
                    Ui.OutlinedText(Texts.Get("Stage/Bag"), Theme.BannerSize, Theme.Calm.Darken(0.6f)).FromTopLeft(150, 46, 190, 54),
                    new Bar(Theme.Buy).As(out m_Count).FromTopLeft(350, 54, 230, 40),
                    new CloseButton().OnClicked(Close).AtAnchor(1, 1, 4, 20)
                )
        );
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        WhileOpen.Subscribe<StageStoreUpdateEventArgs>(_ => Refresh());
        Refresh();
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        m_Grid.DestroyChildren();
        base.OnClose(isShutdown, userData);
    }

    private void Refresh()
    {
        m_Grid.DestroyChildren();
        m_Count.FillAmount = (float)Bag.Items.Count / Math.Max(1, Bag.CountMax);
        m_Count.Caption = $"{Bag.Items.Count}/{Bag.CountMax}";
        var tables = GameEntry.ConfigTable.Tables;
        var props = StageStoreMgr.Props.Where(StageStoreMgr.Instance.IsUnlocked);
        foreach (var item in Bag.Items.Select(packed => tables.DTStageItemDef.Get(packed.ConfigId)).Concat(props).Distinct())
        {
            int count = Bag.CountOf(item.ID);
            var slot = m_Grid.Add(new Slot(Sprites.Get("Item/" + item.Prefab), (int)item.Quality, $"{count}").Named($"Packed{item.ID}"));
            slot.Picture.Alpha = count > 0 ? 1 : 0.45f;
            slot.Clicked += () =>
            {
                if (count > 0)
                {
                    Bag.NotifySTAGE_PACK_TACK_OUT(item.ID);
                }
                else
                {
                    Close();
                    GameEntry.UI.OpenUIForm(UIFormId.StageStoreForm, StageWareKind.Packed);
                }
            };
            if (count == 0)
            {
                slot.Add(Ui.Picture("MainUI/Function/ItemShop", 44).AtAnchor(1, 1, 4, 4));
            }
        }

        // Fills the free places of the bag, and completes the last row.
        while (m_Grid.ChildCount < Bag.CountMax || m_Grid.ChildCount % c_Columns > 0)
        {
            m_Grid.Add(Ui.Picture("Common/t_wp_pjk_kong"));
        }
    }
}
