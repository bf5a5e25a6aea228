namespace Vantry.Game;

/// <summary>The fog over one area of a map, with the tiles below it and the place of its sign.</summary>
public abstract class FogBank(int id)
{
    private readonly Dictionary<int, FogEntity?> m_Fogs = [];

    public int Id => id;

    /// <summary>The tiles below the fog, which the server hasn't opened yet.</summary>
    public List<BoardTile> Tiles { get; } = [];

    /// <summary>The tile that the map's table marks for the sign, or else the middle of the area.</summary>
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

    /// <param name="picture">The picture of the fog.</param>
    /// <param name="itemId">The item whose shape is visible through the fog; 0 for none.</param>
    public void CreateFog(string picture, int coordX, int coordY, int itemId, Action<FogEntity>? onShow = null)
    {
        int fog = GameEntry.Entity.GenerateSerialId();
        m_Fogs.Add(fog, null);
        GameEntry.Entity.ShowEntity<FogEntity>(
            "Fog/" + picture,
            "ItemFog",
            110,
            new FogEntityData(fog, GameUtility.GetTileV3PosByCoord(coordX, coordY, needPrecise: true))
            {
                FogAreaId = id,
                ItemId = itemId,
                CoordX = coordX,
                CoordY = coordY,
                OnShow = entity =>
                {
                    m_Fogs[fog] = entity;
                    onShow?.Invoke(entity);
                },
            }
        );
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
            UIFogUnlockSignPos = GameUtility.GetTileV3PosByCoord(
                (Tiles.Min(static tile => tile.X) + Tiles.Max(static tile => tile.X)) / 2f,
                (Tiles.Min(static tile => tile.Y) + Tiles.Max(static tile => tile.Y)) / 2f,
                needPrecise: true
            );
        }
    }

    /// <summary>Lets the fog drift away from the sign. <c>onGone</c> is called when all of it has disappeared.</summary>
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

            entity.PlayUnlockAnim(
                middle,
                () =>
                {
                    RemoveFog(fog);
                    if (m_Fogs.Count == 0)
                    {
                        Leave();
                    }
                }
            );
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
