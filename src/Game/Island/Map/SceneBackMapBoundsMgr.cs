namespace Vantry.Game;

/// <summary>Keeps the camera between the first and the last picture of the map's background.</summary>
public sealed class SceneBackMapBoundsMgr(SpriteNode m_FirstMap, SpriteNode m_LastMap) : Behaviour
{
    protected override void OnEnable()
    {
        var bounds = SKRect.Union(BoundsOf(m_FirstMap), BoundsOf(m_LastMap));
        MapMgr.Instance.SetSceneBackMapBounds(bounds);
        GameEntry.CameraManager.SetBounds(bounds);
    }

    private static SKRect BoundsOf(SpriteNode piece)
    {
        var bounds = piece.LocalBounds;
        bounds.Offset(piece.LocalPosition.X, piece.LocalPosition.Y);
        return bounds;
    }
}
