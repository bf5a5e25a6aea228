namespace Vantry.Game;

/// <summary>One part of a stage in fog, and the stars that it has.</summary>
public sealed class StageFogArea(DRStageFogArea row, int stars) : FogBank(row.Id)
{
    private int m_UIFogUnlockSignId;

    public int CurValue { get; private set; } = stars;

    /// <summary>The sign over it, once it can be lifted next.</summary>
    public StageUIFogUnlockSignEntity? Sign { get; private set; }

    public int GetMaxValue() => StageRules.StarsFor(row);
    public bool FitsUnlockCondition() => CurValue >= GetMaxValue();

    public override void Release()
    {
        HideUIUnlockSign();
        base.Release();
    }

    public void AddStars(int count)
    {
        CurValue += count;
        Sign?.RefreshUnlock();
    }

    public void Lift(Action onGone)
    {
        HideUIUnlockSign();
        DriftAway(onGone);
    }

    public void ShowUIUnlockSign()
    {
        if (m_UIFogUnlockSignId != 0)
        {
            return;
        }
        m_UIFogUnlockSignId = GameEntry.Entity.GenerateSerialId();
        GameEntry.Entity.ShowEntity<StageUIFogUnlockSignEntity>("EntityUI/UIFogUnlockSign", "FogUI", 90, new StageUIFogUnlockSignEntityData(
            m_UIFogUnlockSignId, UIFogUnlockSignPos ?? Vector3.Zero, Vector2.Zero, SortingLayers.ItemAndElf, 9) { Area = this, OnShow = sign => Sign = sign });
    }

    private void HideUIUnlockSign()
    {
        GameEntry.Entity.TryHideEntity(m_UIFogUnlockSignId);
        (m_UIFogUnlockSignId, Sign) = (0, null);
    }
}
