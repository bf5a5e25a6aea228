/*
 * Shows a window with a bar of the used room and a row for each way to gain more. Build makes the
 * window with an empty column; OnOpen clears the rows of the last visit, reads the record of the
 * warehouse, fills the bar and the rows, and fits the height to them. Without a record it logs an
 * error and closes.
 */
namespace Vantry.Game;

/// <summary>Shows how full the warehouse is, and what raises its capacity.</summary>
public sealed class WarehouseCapacityExplainForm : UGuiForm
{
    private const float c_Width = 600;
    private const float c_BaseHeight = 162;
    private const float c_RowHeight = 78;

    private Window m_Window = null!;
    private Bar m_ImgProgress = null!;
    private LinearBox m_Access = null!;

    protected override UINode Build() =>
        AnimatePanel(
            (
                m_Window = Ui.Window(
                    Texts.Get("UI/Backpack/MoreRoom"),
                    c_Width,
                    c_BaseHeight,
                    Ui.Column(new Bar(Theme.Go).As(out m_ImgProgress).Sized(0, 40), Ui.Column().As(out m_Access)),
                    Close
                )
            ).AtAnchor(0.5f, 0.5f)
        );

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_Access.DestroyChildren();
        if (BuildingMgr.Instance.WarehouseInfo is not { } cupboard)
        {
            Log.Error("仓库未解锁");
            Close();
            return;
        }

        int used = cupboard.CurrCapacity;
        int max = cupboard.MaxCapacity;
        // The inner Math.Max avoids a division by zero, and the bar stops at full: 120 of 100
        // fills it to 1, while the caption still reads 120/100.
        m_ImgProgress.FillAmount = Math.Min(1, used / (float)Math.Max(1, max));
        m_ImgProgress.Caption = $"{used}/{max}";
        m_ImgProgress.Color = used >= max ? Theme.Stop : Theme.Go;
        var tables = GameEntry.ConfigTable.Tables;
        // Ids without a row are dropped, and so are channels whose UnJumpCondition is met. If none
        // is left, the row for Nowhere stands in, so there is at least one.
        var ways = tables
            .DTGlobalConstant.Data.WarehouseStorageGetChannel.Select(tables.DTChannelList.GetOrDefault)
            .OfType<DRChannelList>()
            .Where(static channel => channel.UnJumpCondition == null || !ConditionMgr.Instance.IsMeetCondition(channel.UnJumpCondition))
            .DefaultIfEmpty(tables.DTChannelList[Way.Nowhere])
            .ToArray();
        foreach (var way in ways)
        {
            ChannelRows.Add(WhileOpen, m_Access, 0, way);
        }

        // Two ways give a height of 162 + 78 * 2 = 318.
        m_Window.SizeDelta = new Vector2(c_Width, c_BaseHeight + c_RowHeight * ways.Length);
    }
}
