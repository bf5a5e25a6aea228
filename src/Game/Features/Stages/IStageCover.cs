namespace Vantry.Game;

/// <summary>Fog or clouds that hide a part of a stage until the player brings what they ask for.</summary>
public interface IStageCover
{
    /// <summary>The name of a picture of what the cover asks for.</summary>
    string Price { get; }
    int CurValue { get; }
    int GetMaxValue();
    bool FitsUnlockCondition() => CurValue >= GetMaxValue();
    void Unlock();
    void TellWhatIsMissing();
}

/// <summary>The sign over fog or clouds of a stage.</summary>
public sealed class StageCoverSign
{
    private int m_Id;

    public StageUIFogUnlockSignEntity? Entity { get; private set; }

    /// <param name="layer">The layer of the sign, above the cover.</param>
    public void Show(IStageCover cover, Vector3 place, int layer)
    {
        if (m_Id != 0)
        {
            return;
        }

        m_Id = GameEntry.Entity.GenerateSerialId();
        GameEntry.Entity.ShowEntity<StageUIFogUnlockSignEntity>(
            "EntityUI/UIFogUnlockSign",
            "FogUI",
            90,
            new StageUIFogUnlockSignEntityData(m_Id, place, Vector2.Zero, layer, 9) { Area = cover, OnShow = sign => Entity = sign }
        );
    }

    public void Hide()
    {
        GameEntry.Entity.TryHideEntity(m_Id);
        m_Id = 0;
        Entity = null;
    }
}
