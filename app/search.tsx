export { LaterSearchSheet as default } from "#features/home/search/later-search-sheet.tsx";
