using System.Numerics;

namespace Vantry.Engine;

public enum Align : byte
{
    Start,
    Center,
    End,

    /// <summary>Children take the whole width of a column, or the whole height of a row.</summary>
    Stretch,
}

/// <summary>The space between the edges of a layout and its content.</summary>
public readonly record struct Padding(float Left, float Top, float Right, float Bottom)
{
    public Padding(float all)
        : this(all, all, all, all) { }

    public Padding(float horizontal, float vertical)
        : this(horizontal, vertical, horizontal, vertical) { }
}

/// <summary>A node that takes its height from its content, before that is arranged.</summary>
internal interface IFitted
{
    void FitHeight();
}

/// <summary>Places its children one after another, in their order. Those that are switched off take no space.</summary>
public abstract class LayoutBox : UINode
{
    internal bool IsDirty = true;
    private Vector2 m_Fitted;

    public float Gap { get; set; }
    public Padding Padding { get; set; }

    /// <summary>The alignment of children across the direction of the layout.</summary>
    public Align CrossAlign { get; set; } = Align.Center;

    /// <summary>The alignment of all children together if there is space left.</summary>
    public Align MainAlign { get; set; }

    protected override void OnMoved()
    {
        base.OnMoved();
        IsDirty = true;
    }

    /// <summary>Arranges everything below this node at once, outer layouts first.</summary>
    public static void Refresh(UINode node)
    {
        if (!node.ActiveSelf)
        {
            return;
        }

        if (node is IFitted fitted)
        {
            fitted.FitHeight();
        }

        if (node is LayoutBox { IsDirty: true } box)
        {
            box.IsDirty = false;
            box.FitContent();
            box.Arrange(box.Size);
            // Placing the children has marked the box as changed again.
            box.IsDirty = false;
        }

        if (node is ListView list)
        {
            list.UpdateCells();
        }
        else if (node is ScrollView scroll)
        {
            scroll.UpdateContentLength();
        }

        for (int i = 0; i < node.ChildCount; i++)
        {
            if (node.Children[i] is UINode child)
            {
                Refresh(child);
            }
        }
    }

    protected abstract void Arrange(Vector2 size);

    // A box without a size of its own is as large as its content.
    private void FitContent()
    {
        if (IgnoresLayout && AnchorMin == AnchorMax && SizeDelta == m_Fitted)
        {
            SizeDelta = m_Fitted = Measure(float.PositiveInfinity);
        }
    }

    protected static bool TakesRoom(Node node) => node is UINode { ActiveSelf: true, IgnoresLayout: false };

    protected static float Offset(Align align, float available, float size) =>
        align switch
        {
            Align.Center => (available - size) / 2,
            Align.End => available - size,
            _ => 0,
        };
}

/// <summary>Places children side by side, or one below the other.</summary>
public sealed class LinearBox(bool isRow) : LayoutBox
{
    protected override Vector2 MeasureContent(float maxWidth)
    {
        float inner = maxWidth - Padding.Left - Padding.Right;
        float main = 0;
        float cross = 0;
        int count = 0;
        for (int i = 0; i < ChildCount; i++)
        {
            var node = Children[i];
            if (!TakesRoom(node))
            {
                continue;
            }

            var size = ((UINode)node).Measure(isRow ? inner - main : inner);
            main += (isRow ? size.X : size.Y) + (count++ > 0 ? Gap : 0);
            cross = MathF.Max(cross, isRow ? size.Y : size.X);
        }

        var content = isRow ? new Vector2(main, cross) : new Vector2(cross, main);
        return content + new Vector2(Padding.Left + Padding.Right, Padding.Top + Padding.Bottom);
    }

    protected override void Arrange(Vector2 size)
    {
        var available = size - new Vector2(Padding.Left + Padding.Right, Padding.Top + Padding.Bottom);
        float availableMain = isRow ? available.X : available.Y;
        float availableCross = isRow ? available.Y : available.X;
        float used = 0;
        float grow = 0;
        int count = 0;
        foreach (var node in Children)
        {
            if (TakesRoom(node))
            {
                var child = (UINode)node;
                var preferred = child.Measure(isRow && child.FlexGrow > 0 ? 0 : available.X);
                used += (isRow ? preferred.X : preferred.Y) + (count++ > 0 ? Gap : 0);
                grow += child.FlexGrow;
            }
        }

        float left = availableMain - used;
        float at = (isRow ? Padding.Left : Padding.Top) + (grow > 0 ? 0 : Offset(MainAlign, availableMain, used));
        foreach (var node in Children)
        {
            if (!TakesRoom(node))
            {
                continue;
            }

            var child = (UINode)node;
            var preferred = child.Measure(isRow && child.FlexGrow > 0 ? 0 : available.X);
            float main = isRow ? preferred.X : preferred.Y;
            float cross = isRow ? preferred.Y : preferred.X;
            if (child.FlexGrow > 0)
            {
                main = MathF.Max(0, main + left * child.FlexGrow / grow);
                cross = isRow ? child.Measure(main).Y : cross;
            }

            cross = CrossAlign == Align.Stretch ? availableCross : MathF.Min(cross, availableCross);
            float across = (isRow ? Padding.Top : Padding.Left) + Offset(CrossAlign, availableCross, cross);
            if (isRow)
            {
                child.PlaceInParent(at, across, main, cross);
            }
            else
            {
                child.PlaceInParent(across, at, cross, main);
            }

            at += main + Gap;
        }
    }
}

/// <summary>Places cells of one size in rows. Each row has a fixed number of cells, or as many as fit.</summary>
public sealed class GridBox : LayoutBox
{
    public Vector2 CellSize { get; set; } = new(136, 133);

    /// <summary>The cells per row, or 0 for as many as fit.</summary>
    public int Columns { get; set; }

    protected override Vector2 MeasureContent(float maxWidth)
    {
        int count = Children.Count(TakesRoom);
        int columns = ColumnsIn(maxWidth);
        int rows = (count + columns - 1) / columns;
        return new Vector2(
            Padding.Left + Padding.Right + Math.Min(columns, Math.Max(count, 1)) * (CellSize.X + Gap) - Gap,
            Padding.Top + Padding.Bottom + MathF.Max(0, rows * (CellSize.Y + Gap) - Gap)
        );
    }

    protected override void Arrange(Vector2 size)
    {
        int columns = ColumnsIn(size.X);
        int index = 0;
        int count = Children.Count(TakesRoom);
        float available = size.X - Padding.Left - Padding.Right;
        float start = Padding.Left + Offset(MainAlign, available, Math.Min(columns, count) * (CellSize.X + Gap) - Gap);
        foreach (var node in Children)
        {
            if (TakesRoom(node))
            {
                ((UINode)node).PlaceInParent(
                    start + index % columns * (CellSize.X + Gap),
                    Padding.Top + index / columns * (CellSize.Y + Gap),
                    CellSize.X,
                    CellSize.Y
                );
                index++;
            }
        }
    }

    private int ColumnsIn(float width) =>
        Columns > 0
            ? Columns
            : Math.Max(1, (int)((MathF.Min(width, 10000) - Padding.Left - Padding.Right + Gap + 0.5f) / (CellSize.X + Gap)));
}
