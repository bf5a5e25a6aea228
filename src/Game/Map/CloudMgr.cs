/*
 * Keeps the ids of the cloud areas that the server has opened, and draws a cloud over a cell whose
 * area is still closed. MapMgr hands in the ids before it shows any cell, because CreateCloud
 * tests them just once and a later id doesn't lift a cloud already drawn.
 */
namespace Vantry.Game;

/// <summary>Clouds over land that the server hasn't opened. Only a later load of the map lifts them.</summary>
public sealed class CloudMgr : SingLeton<CloudMgr>
{
    private readonly HashSet<int> m_UnlockedCloudAreaIds = [];

    public void AddUnlockedCloudAreaId(int cloudAreaId) => m_UnlockedCloudAreaIds.Add(cloudAreaId);
    public bool IsUnlockedCloudArea(int cloudAreaId) => m_UnlockedCloudAreaIds.Contains(cloudAreaId);

    /// <summary>
    /// Id 0 and ids that the table doesn't know count as free of clouds.
    /// </summary>
    public bool HasCloudArea(int cloudAreaId) =>
        cloudAreaId != 0 && !IsUnlockedCloudArea(cloudAreaId) && GameEntry.ConfigTable.Tables.DTCloudArea.GetOrDefault(cloudAreaId) != null;

    public void CreateCloud(DRMap cell)
    {
        if (cell.Cloud != "" && HasCloudArea(cell.CloudAreaId))
        {
            MapMgr.Instance.Root.Add(new SpriteNode(Sprites.Get("Cloud/" + cell.Cloud), "Cloud")
            {
                Layer = SortingLayers.Fly, LocalPosition = GameUtility.GetTileV3PosByCoord(cell.CoordX, cell.CoordY, true)
            });
        }
    }

    /// <summary>
    /// Forgets the ids only; the pictures hang on the map's root and go when MapMgr destroys it.
    /// </summary>
    public void RemoveAllCloud() => m_UnlockedCloudAreaIds.Clear();
}
