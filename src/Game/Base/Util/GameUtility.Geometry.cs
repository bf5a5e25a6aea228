namespace Vantry.Game;

public static partial class GameUtility
{
    /// <summary>The distance from a point to the infinite line through two others.</summary>
    public static double GetDistanceFromPointToLine(Vector2 point, Vector2 startLinePos, Vector2 endLinePos)
    {
        var line = endLinePos - startLinePos;
        var offset = point - startLinePos;
        return Math.Abs(line.X * offset.Y - line.Y * offset.X) / line.Length();
    }

    public static bool IsPointInPolygon(Vector2 point, Vector2[] polygon)
    {
        bool isInside = false;
        for (int i = 0, j = polygon.Length - 1; i < polygon.Length; j = i++)
        {
            Vector2 a = polygon[i];
            Vector2 b = polygon[j];
            if (a.Y > point.Y != b.Y > point.Y && point.X < a.X + (point.Y - a.Y) * (b.X - a.X) / (b.Y - a.Y))
            {
                isInside = !isInside;
            }
        }

        return isInside;
    }

    public static bool IsPointInCircle(Vector2 point, Vector2 center, float radius) => Vector2.Distance(point, center) <= radius;

    /// <summary>The bounds of a node with everything below it, relative to the node; a unit square if it is inactive.</summary>
    public static SKRect GetTotalBounds(Node target)
    {
        if (!target.Active)
        {
            return new SKRect(-0.5f, -0.5f, 0.5f, 0.5f);
        }

        var drawables = new List<Drawable>();
        target.GetAllInChildren(drawables);
        if (drawables.Count > 0)
        {
            return drawables.Select(drawable => drawable.LocalBounds).Aggregate(SKRect.Union);
        }

        var rectangles = new List<UINode>();
        target.GetAllInChildren(rectangles);
        if (rectangles.Count == 0)
        {
            Log.Error($"{target.Name}既没有渲染器也没有UI矩形，无法获取包围盒");
        }

        return rectangles.Select(node => node.Rect).Aggregate(default(SKRect), SKRect.Union);
    }

    /// <summary>How far above its owner a widget is shown. With scale 1 it is at the upper end of the owner's picture.</summary>
    public static Vector2 GetEntityUIPosOffset(Node entityUIOwner, float offsetscale)
    {
        var box = GetTotalBounds(entityUIOwner);
        return new Vector2(0, box.MidY + box.Height / 2 * offsetscale);
    }

    /// <summary>A point of a node's bounds: (0, 0) is the lower left corner, (1, 1) the upper right one.</summary>
    public static Vector2 GetEntityUIPosOffset(Node target, float xPos, float yPos)
    {
        var box = GetTotalBounds(target);
        return new Vector2(
            box.MidX + (2 * Math.Clamp(xPos, 0, 1) - 1) * box.Width / 2,
            box.MidY + (2 * Math.Clamp(yPos, 0, 1) - 1) * box.Height / 2
        );
    }

    /// <summary>Scales a node down until it fits its mount point.</summary>
    public static void OnBoundsCal(Node parentTransform, Node entityObj)
    {
        if (parentTransform.Get<MountPoint>() is not { } mount)
        {
            Log.Error("物品挂载产物没有挂到挂载点下");
            return;
        }

        const float maxShare = 0.65f;
        var box = GetTotalBounds(entityObj);
        float width = mount.Bounds.Width * maxShare;
        float height = mount.Bounds.Height * maxShare;
        float factor = 1;
        if (box.Width > width || box.Height > height)
        {
            factor = box.Width > box.Height ? width / box.Width : height / box.Height;
        }

        entityObj.LocalScale = new Vector3(entityObj.LocalScale.X * factor, entityObj.LocalScale.Y * factor, 1);
    }
}
