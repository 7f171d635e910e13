/*
 * Where official releases are published. The hosts are reserved names that nobody can register, so
 * that no stranger's code counts as official; the publisher puts their own here.
 */
export const OFFICIAL_REPO_URL = "https://git.velmorix.example/velmorix/tovela";
export const PUBLISHED_IMAGE_REPO = "velmorix/tovela";
const IMAGE_HOST = "images.velmorix.example";

export const OFFICIAL_SERVER_IMAGE = `${IMAGE_HOST}/${PUBLISHED_IMAGE_REPO}/app`;
export const OFFICIAL_UPDATER_IMAGE = `${IMAGE_HOST}/${PUBLISHED_IMAGE_REPO}/updater`;

export const DEFAULT_UPDATE_BRANCH = "main";
export const DEFAULT_UPDATE_REMOTE = "origin";
