namespace Vantry.Game;

/// <summary>The bag of a stage. A tap takes something out; what is missing is sold in the shop.</summary>
public sealed class StageBackpackForm : UGuiForm
{
    private GridBox m_Grid = null!;
    private Text m_Count = null!;

    private static StageBackpackMgr Bag => StageBackpackMgr.Instance;

    protected override UINode Build()
    {
        var inside = Ui.Column(Ui.Scroll(Ui.Grid(124, 122).As(out m_Grid)).Sized(0, 400), Ui.Text("", Role.Soft, 0.5f).As(out m_Count));
        return PopUp(Ui.Window(Texts.Get("Stage/Bag"), 700, 580, inside, Close));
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
        m_Count.Value = $"{Bag.Items.Count}/{Bag.CountMax}";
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
                    GameEntry.UI.OpenUIForm(UIFormId.StageStoreForm, StageStoreMgr.Packed);
                }
            };
            if (count == 0)
            {
                slot.Add(Ui.Picture("MainUI/Function/ItemShop", 44).At(1, 1, 4, 4));
            }
        }
    }
}
