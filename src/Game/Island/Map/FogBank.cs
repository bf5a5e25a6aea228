namespace Vantry.Game;

/// <summary>One part of a map under fog: its banks, the land that nobody has told of yet, and where its sign stands.</summary>
public abstract class FogBank(int id)
{
    private readonly Dictionary<int, FogEntity?> m_Fogs = [];

    public int Id => id;

    /// <summary>What the server hasn't told of yet.</summary>
    public List<BoardTile> Tiles { get; } = [];

    /// <summary>On the cell that is marked for it, else in the middle.</summary>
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
            UIFogUnlockSignPos = GameUtility.GetTileV3PosByCoord(
                (Tiles.Min(static tile => tile.X) + Tiles.Max(static tile => tile.X)) / 2f,
                (Tiles.Min(static tile => tile.Y) + Tiles.Max(static tile => tile.Y)) / 2f, true);
        }
    }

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
