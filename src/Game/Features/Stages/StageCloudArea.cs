/*
 * Tracks the clouds over one area of a stage, and handles the sign and the request that trade key
 * items for their removal. The cloud manager adds each cloud once its entity is shown, so ShowSign
 * has to come after that to find any. Unlock only sends the request; the clouds go when the
 * manager receives the reply, drops the area from its own table and calls UnlockCloudArea.
 */
using Stage;

namespace Vantry.Game;

/// <summary>The clouds over one part of a stage, and the key that removes them.</summary>
public sealed class StageCloudArea(DRStageCloudArea row) : IStageCover
{
    private readonly List<CloudEntity> m_Clouds = [];
    private readonly StageCoverSign m_Sign = new();
    /// <summary>
    /// Null if the rules give no key for the row. Price, the counts, Unlock and TellWhatIsMissing
    /// all read its value and would throw then, so ShowSign shows no sign without a key.
    /// </summary>
    private readonly (int Id, int Count)? m_Key = StageRules.KeyOf(row);

    public int Id => row.Id;
    public ConditionParam UnlockCondition => row.UnlockCondition;
    public StageUIFogUnlockSignEntity? Sign => m_Sign.Entity;

    public string Price => UIExtension.GetUIEntityAssetName(m_Key!.Value.Id);
    /// <summary>
    /// Capped at the price: with 5 keys on the board and 3 needed, this gives 3.
    /// </summary>
    public int CurValue => Math.Min(StageItemMgr.Instance.GetItemCount(m_Key!.Value.Id), m_Key.Value.Count);

    public int GetMaxValue() => m_Key!.Value.Count;

    public void AddCloud(CloudEntity cloud) => m_Clouds.Add(cloud);

    /// <summary>Whether the given condition is a key and the clouds need one.</summary>
    public bool FitsUnlockCondition(ConditionParam unlockCondition) =>
        unlockCondition.Condition == Condition.Key && UnlockCondition.Condition == Condition.Key;

    public void ShowSign()
    {
        if (m_Key != null && m_Clouds.Count > 0)
        {
            // The sign stands at the average position of the clouds. The count check above also
            // prevents a division by zero.
            m_Sign.Show(
                this,
                m_Clouds.Aggregate(Vector3.Zero, static (sum, cloud) => sum + cloud.Node.LocalPosition) / m_Clouds.Count,
                SortingLayers.Effect
            );
        }
    }

    public void HideSign() => m_Sign.Hide();

    public void OnItemsChanged(int configId)
    {
        if (configId == m_Key?.Id)
        {
            Sign?.RefreshUnlock();
        }
    }

    public void TellWhatIsMissing() => TipsForm.ShowMessage(Texts.Get("Stage/Cloud/Key", GameResourceMgr.GetResourceName(m_Key!.Value.Id)));

    public void Unlock()
    {
        var (id, count) = m_Key!.Value;
        StageMapMgr.Instance.Ask<S_STAGE_UNLOCK_CLOUD>(
            new C_STAGE_UNLOCK_CLOUD
            {
                CloudId = Id,
                ItemIds =
                {
                    StageItemMgr
                        .Instance.ItemDic.Values.Where(item => item.ItemDef.ID == id)
                        .Take(count)
                        .Select(static item => item.ItemId),
                },
            },
            StageCloudMgr.Instance.OnSTAGE_UNLOCK_CLOUD
        );
    }

    /// <summary>Lets the clouds rise and fade.</summary>
    public void UnlockCloudArea()
    {
        HideSign();
        foreach (var cloud in m_Clouds)
        {
            cloud.PlayUnlockAnim(() => StageCloudMgr.Instance.RemoveCloud(cloud.CoordX, cloud.CoordY));
        }

        // Each callback holds its own cloud, so the list can be emptied while the animations still
        // run.
        m_Clouds.Clear();
    }
}
