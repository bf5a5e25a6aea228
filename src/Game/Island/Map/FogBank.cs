namespace Vantry.Game;

/// <summary>One part of a map under fog: its banks, the land that nobody has told of yet, and where its sign stands.</summary>
public abstract class FogBank(int id)
{
    private readonly Dictionary<int, FogEntity?> m_Fogs = [];

    public int Id => id;

    /// <summary>What the server hasn't told of yet.</summary>
    public List<BoardTile> Tiles { get; } = [];

    /// <summary>On the cell that is marked for it, else as near to the middle as the sign covers nothing but fog.</summary>
    public Vector3? UIFogUnlockSignPos { get; set; }

    public virtual void Release()
    {
        foreach (int fog in m_Fogs.Keys)
        {
            GameEntry.Entity.TryHideEntity(fog);
        }
        m_Fogs.Clear();
        Tiles.Clear();
    }

    /// <param name="picture">How the bank looks.</param>
    /// <param name="itemId">What shows through it, or 0.</param>
    public void CreateFog(string picture, int coordX, int coordY, int itemId, Action<FogEntity>? onShow = null)
    {
        int fog = GameEntry.Entity.GenerateSerialId();
        m_Fogs.Add(fog, null);
        GameEntry.Entity.ShowEntity<FogEntity>("Fog/" + picture, "ItemFog", 110,
            new FogEntityData(fog, GameUtility.GetTileV3PosByCoord(coordX, coordY, true))
        {
            FogAreaId = id, ItemId = itemId, CoordX = coordX, CoordY = coordY, OnShow = entity =>
            {
                m_Fogs[fog] = entity;
                onShow?.Invoke(entity);
            }
        });
    }

    public void RemoveFog(int serialId)
    {
        if (m_Fogs.Remove(serialId))
        {
            GameEntry.Entity.TryHideEntity(serialId);
        }
    }

    public void CalculateUIFogUnlockSignPos()
    {
        if (UIFogUnlockSignPos == null && Tiles.Count > 0)
        {
            var places = Tiles.Select(static tile => (tile.X, tile.Y)).ToHashSet();
            float x = (Tiles.Min(static tile => tile.X) + Tiles.Max(static tile => tile.X)) / 2f;
            float y = (Tiles.Min(static tile => tile.Y) + Tiles.Max(static tile => tile.Y)) / 2f;
            var (signX, signY) = places.MinBy(place => (-Neighbours(place).Count(places.Contains), MathF.Pow(place.X - x, 2) + MathF.Pow(place.Y - y, 2)));
            UIFogUnlockSignPos = GameUtility.GetTileV3PosByCoord(signX, signY, true);
        }
    }

    private static IEnumerable<(int, int)> Neighbours((int X, int Y) place) =>
        from x in Enumerable.Range(place.X - 1, 3) from y in Enumerable.Range(place.Y - 1, 3) select (x, y);

    /// <summary>The fog drifts away from the sign, and the area is done when the last of it has gone.</summary>
    protected void DriftAway(Action onGone)
    {
        var middle = UIFogUnlockSignPos ?? Vector3.Zero;
        Effects.Play("FieldUnlockEff", MapMgr.Instance.Root, middle);
        foreach (var (fog, entity) in m_Fogs.ToArray())
        {
            if (entity == null)
            {
                RemoveFog(fog);
                continue;
            }
            entity.PlayUnlockAnim(middle, () =>
            {
                RemoveFog(fog);
                if (m_Fogs.Count == 0)
                {
                    Leave();
                }
            });
        }
        if (m_Fogs.Count == 0)
        {
            Leave();
        }

        void Leave()
        {
            Release();
            onGone();
        }
    }
}
