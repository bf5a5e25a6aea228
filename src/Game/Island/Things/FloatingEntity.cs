namespace Vantry.Game;

/// <summary>Something that floats over the map. While it covers items it is translucent, so that the player sees them.</summary>
public abstract class FloatingEntity : Entity
{
    private const float c_Veil = 0.65f, c_FadeTime = 0.4f;
    private static readonly Vector2 s_ItemMiddle = new(0, 0.8f);

    private bool m_IsVeil;

    /// <summary>Where the player touches it.</summary>
    public Vector2 Middle => Node.LocalPosition.ToVector2() + Collider.Offset;

    protected BoxCollider Collider { get; private set; } = null!;
    protected List<SpriteNode> Pictures { get; } = [];

    /// <summary>The middles of what players want to see: items on open land, bubbles, and the signs before the fog.</summary>
    protected static IEnumerable<Vector2> Sights => ItemMgr.Instance.ItemDic.Values.Select(static item => item.MetaTile).OfType<MetaTile>()
        .Where(static place => !place.Tiles[0].IsHidden).Select(static place => place.Center.ToVector2() + s_ItemMiddle)
        .Concat(BubbleMgr.Instance.All.Select(static bubble => bubble.Node.Position.ToVector2()))
        .Concat(FogMgr.Instance.FogAreaDic.Values.Where(static area => area.UIFogUnlockSignEntity != null).Select(static area => area.UIFogUnlockSignPos!.Value.ToVector2()));

    /// <summary>Whether it covers a place on the map.</summary>
    public bool Hides(Vector2 place) => IsWithin(place, 0);

    /// <summary>Whether a place on the map is covered, or nearer to its edge than that.</summary>
    protected bool IsWithin(Vector2 place, float distance) => Vector2.Distance(Middle, place) < Collider.Size.Y / 2 + distance;

    /// <param name="body">What floats, without its shadow.</param>
    protected void Float(Node body)
    {
        Collider = Node.Attach(new BoxCollider());
        body.GetAllBelow(Pictures);
    }

    protected override void OnShow(object? userData)
    {
        base.OnShow(userData);
        m_IsVeil = false;
        SetAlpha(1);
        WhileShown.Repeat(1, ShowItemsBehind);
    }

    private void ShowItemsBehind()
    {
        bool isVeil = Sights.Any(Hides);
        if (isVeil != m_IsVeil)
        {
            m_IsVeil = isVeil;
            WhileShown.Tween(isVeil ? 1 : c_Veil, isVeil ? c_Veil : 1, c_FadeTime, SetAlpha);
        }
    }

    private void SetAlpha(float alpha) => Pictures.ForEach(picture => picture.Color = picture.Color.WithAlpha((byte)(255 * alpha)));
}
